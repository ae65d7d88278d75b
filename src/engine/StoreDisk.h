#pragma once

#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <thread>
#include <variant>

// Where the store's values lie on the disk, and the thread that writes them. All of them fit into a few blocks, so each
// commit writes them all, in turn into store.1 and store.2: when a file is damaged, the other one knows all but the last
// commit. Each line has a checksum, so that no wrong value is ever believed, and two damaged files still make one good one.
//
// Other programs read and change the values in store.db, table `entries` (key, value). The game writes it when it ends,
// and takes over what was changed there.
class StoreDisk {
public:
    using Value = std::variant<std::int64_t, double, std::string>;
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    using Values = std::unordered_map<std::string, Value, Hash, std::equal_to<>>;
    struct Write {
        std::string key;
        std::optional<Value> value;  // none deletes the key
    };
    using Writes = std::vector<Write>;

    StoreDisk(const std::string& folder, Values& values);  // fills them in
    ~StoreDisk();

    void Add(Writes& writes);                  // to the next commit
    void Commit(const Writes& together = {});  // what was added, and these. Only the former are tried again after an error

    void KeepCopy(const std::string& name);    // of the last commit

    const std::string& Damage() const { return damage; }  // what was found broken, for the log
    std::string Problem();                                // why nothing can be saved at the moment; else empty

private:
    void Own();
    void Read();
    bool ReadTable();
    void WriteTable() const;
    void WriteFile(const Values& all);
    void Work();
    std::string FileOf(std::int64_t commit) const;

    const std::string folder;
    std::string damage;

    std::mutex committing;   // guards these
    Values content;    // as it shall be on the disk
    bool isDue = false;      // and isn't yet
    std::int64_t number = 0; // of the last commit
    int directory = -1;      // locked, so that no second game writes here

    std::mutex mutex;        // guards these
    std::condition_variable changed;
    Writes waiting;
    std::string problem;
    bool isClosing = false;

    std::thread thread;
};
