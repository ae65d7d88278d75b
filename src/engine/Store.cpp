#include "engine/Store.h"

#include <chrono>
#include <condition_variable>
#include <filesystem>
#include <fmt/chrono.h>
#include <mutex>
#include <thread>
#include <variant>

#include "engine/Database.h"
#include "engine/Log.h"
#include "engine/Saved.h"

namespace {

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

Values& Kept() {  // made on first use, since static values ask for what is stored
    static Values values;
    return values;
}
Writes pending;  // of this frame
std::vector<std::function<void()>> undo;  // the open transaction, from the end
int openTransactions = 0;
std::string damageReport;

std::unique_ptr<Database> Connect(const std::string& file) {
    auto database = std::make_unique<Database>(file);
    database->Run("CREATE TABLE IF NOT EXISTS entries (key TEXT PRIMARY KEY, value) WITHOUT ROWID");
    return database;
}

void WriteAll(Database& database, const Writes& writes) {
    Statement put(database, "INSERT OR REPLACE INTO entries VALUES (?, ?)");
    Statement remove(database, "DELETE FROM entries WHERE key = ?");
    for (const Write& write : writes) {
        if (write.value) std::visit([&](const auto& value) { put.Run(write.key, value); }, *write.value);
        else remove.Run(write.key);
    }
}

// Fills in what can be read, and throws where the damage begins.
void ReadAll(Database& database, Values& content) {
    Statement all(database, "SELECT key, value FROM entries");
    while (all.Step()) {
        std::string key = all.Text(0);
        switch (all.KindOf(1)) {
            case Statement::Kind::Int: content[key] = all.Int(1); break;
            case Statement::Kind::Float: content[key] = all.Float(1); break;
            case Statement::Kind::Text: content[key] = all.Text(1); break;
            case Statement::Kind::Other: break;
        }
    }
}

// Puts a new file in the place of another, in one step.
void WriteFile(const std::string& file, const Values& content) {
    std::string unfinished = file + ".new";
    std::filesystem::remove(unfinished);
    Writes writes;
    for (auto& [key, value] : content) writes.push_back({key, value});
    auto database = Connect(unfinished);
    Database::Transaction all(*database);
    WriteAll(*database, writes);
    all.Commit();
    database.reset();  // which also empties its log into it
    std::filesystem::rename(unfinished, file);
}

// The store's file, and the thread that writes to it.
class Disk {
public:
    explicit Disk(const std::string& folder);
    ~Disk();

    void Add(Writes& writes);                // to the next commit
    void Commit(const Writes& together = {});  // what was added, and these. Only the former are tried again after an error

private:
    void Open();
    void Read();
    void Restore(const std::string& problem);
    void Work(const Values& atStart);

    const std::string file, backup;
    std::mutex committing;
    std::unique_ptr<Database> database;
    std::string refusal;  // why nothing may be written in this run

    std::mutex mutex;
    std::condition_variable changed;
    Writes waiting;
    bool isClosing = false;
    std::thread thread;
};

std::unique_ptr<Disk> disk;

Disk::Disk(const std::string& folder) : file(folder + "/store.db"), backup(folder + "/store.backup.db") {
    Open();
    thread = std::thread([this, atStart = Kept()] { Work(atStart); });
}

void Disk::Open() {
    std::error_code laterSaid;  // by the first commit
    std::filesystem::create_directories(std::filesystem::path(file).parent_path(), laterSaid);
    try {
        Read();
    } catch (const DatabaseError& error) {
        if (error.IsInUse()) throw;  // by another running game
        if (error.IsDamage()) return Restore(error.what());
        Log::Warning(std::string("nothing can be saved: ") + error.what());
        if (!std::filesystem::exists(file)) return;
        refusal = error.what();  // the newest values may lie in a log that can't be read without writing
        Database asItLies(file, Database::Access::Read);
        ReadAll(asItLies, Kept());
    }
}

Disk::~Disk() {
    {
        std::lock_guard lock(mutex);
        isClosing = true;
    }
    changed.notify_one();
    thread.join();
    try {
        Commit();
    } catch (...) {
        LogException("the last changes are lost");
    }
}

void Disk::Read() {
    std::error_code isGone;
    bool isEmpty = std::filesystem::file_size(file, isGone) == 0 || isGone;
    if (isEmpty && std::filesystem::exists(backup)) return Restore("the file is empty or gone");
    database = Connect(file);
    Statement check(*database, "PRAGMA quick_check(1)");
    if (check.Step() && check.Text(0) != "ok") return Restore(check.Text(0));
    ReadAll(*database, Kept());
}

// What the player had last, if all of it can still be read; else what there was at the last start; else what is left.
// The damaged file stays, for those who can do better.
void Disk::Restore(const std::string& problem) {
    const char* restored = "All of it could still be read.";
    Values& values = Kept();
    values.clear();
    try {
        if (!database) throw DatabaseError(problem, 0);
        ReadAll(*database, values);
    } catch (const DatabaseError&) {
        restored = "What could still be read was kept.";
        try {
            Values older;
            Database earlier(backup, Database::Access::Read);
            ReadAll(earlier, older);
            values = std::move(older);
            restored = "The progress from before the last start is back.";
        } catch (const DatabaseError&) {
        }
    }
    database.reset();

    std::string aside = fmt::format("{}.damaged-{:%Y%m%d-%H%M%S}", file, fmt::localtime(std::time(nullptr)));
    for (const char* part : {"", "-wal"}) {
        if (!std::filesystem::exists(file + part)) continue;
        std::filesystem::copy_file(file + part, aside + part, std::filesystem::copy_options::overwrite_existing);
    }
    std::filesystem::remove(file + "-wal");
    WriteFile(file, values);
    database = Connect(file);
    damageReport = fmt::format("The saved progress was damaged: {}. {} The damaged file was kept as {}", problem, restored, aside);
    Log::Error(damageReport);
}

void Disk::Add(Writes& writes) {
    if (writes.empty()) return;
    {
        std::lock_guard lock(mutex);
        std::ranges::move(writes, std::back_inserter(waiting));
    }
    writes.clear();
    changed.notify_one();
}

void Disk::Commit(const Writes& together) {
    std::lock_guard one(committing);
    Writes added;
    {
        std::lock_guard lock(mutex);
        added.swap(waiting);
    }
    if (added.empty() && together.empty()) return;
    try {
        if (!refusal.empty()) throw Error(refusal);
        if (!database) database = Connect(file);
        Database::Transaction all(*database);
        WriteAll(*database, added);
        WriteAll(*database, together);
        all.Commit();
    } catch (...) {
        std::lock_guard lock(mutex);
        waiting.insert(waiting.begin(), std::make_move_iterator(added.begin()), std::make_move_iterator(added.end()));
        throw;
    }
}

void Disk::Work(const Values& atStart) {
    std::string problem;
    auto attempt = [&](auto action) {
        try {
            action();
            problem.clear();
        } catch (const std::exception& error) {
            if (problem != error.what()) Log::Error("not saved yet: " + (problem = error.what()));
        }
    };
    if (!atStart.empty()) attempt([&] { WriteFile(backup, atStart); });
    std::unique_lock lock(mutex);
    while (!isClosing) {
        if (!problem.empty()) changed.wait_for(lock, std::chrono::seconds(2), [this] { return isClosing; });
        changed.wait(lock, [this] { return isClosing || !waiting.empty(); });
        lock.unlock();
        attempt([this] { Commit(); });
        lock.lock();
    }
}

void Put(const std::string& key, std::optional<Value> value) {
    if (value) Kept().insert_or_assign(key, std::move(*value));
    else Kept().erase(key);
    if (AnySaved* saved = AnySaved::Find(key)) saved->ReadAgain();
}

void Change(std::string_view name, std::optional<Value> value) {
    auto found = Kept().find(name);
    std::optional<Value> before = found == Kept().end() ? std::nullopt : std::optional(found->second);
    if (value == before) return;
    std::string key(name);
    if (disk) pending.push_back({key, value});
    Store::IfTakenBack([key, before = std::move(before)] { Put(key, before); });
    Put(key, std::move(value));
}

template <class T>
const T* Find(std::string_view key) {
    auto found = Kept().find(key);
    return found == Kept().end() ? nullptr : std::get_if<T>(&found->second);
}

}  // namespace

void Store::Open(const std::string& folder) {
    Close();
    disk = std::make_unique<Disk>(folder);
    for (AnySaved* saved : AnySaved::all) saved->ReadAgain();
}

void Store::Close() {
    EndFrame();
    disk.reset();
    Kept().clear();
    damageReport.clear();
    for (AnySaved* saved : AnySaved::all) saved->ReadAgain();
}

int Store::GetInt(std::string_view key, int otherwise) {
    auto number = Find<std::int64_t>(key);
    return number && std::in_range<int>(*number) ? static_cast<int>(*number) : otherwise;
}

float Store::GetFloat(std::string_view key, float otherwise) {
    if (auto number = Find<double>(key)) return static_cast<float>(*number);
    auto whole = Find<std::int64_t>(key);
    return whole ? static_cast<float>(*whole) : otherwise;
}

bool Store::GetBool(std::string_view key, bool otherwise) {
    auto number = Find<std::int64_t>(key);
    return number ? *number != 0 : otherwise;
}

std::string Store::GetText(std::string_view key, std::string_view otherwise) {
    auto text = Find<std::string>(key);
    return text ? *text : std::string(otherwise);
}

bool Store::Has(std::string_view key) { return Kept().contains(key); }
void Store::SetInt(std::string_view key, int value) { Change(key, std::int64_t{value}); }
void Store::SetFloat(std::string_view key, float value) { Change(key, double{value}); }
void Store::SetBool(std::string_view key, bool value) { Change(key, std::int64_t{value}); }
void Store::SetText(std::string_view key, std::string_view value) { Change(key, std::string(value)); }
void Store::Delete(std::string_view key) { Change(key, std::nullopt); }

void Store::Save() {
    if (!disk || openTransactions > 0) return;
    disk->Add(pending);
    disk->Commit();
}

void Store::EndFrame() {
    if (disk && openTransactions == 0) disk->Add(pending);
}

const std::string& Store::DamageReport() { return damageReport; }

void Store::IfTakenBack(std::function<void()> action) {
    if (openTransactions > 0) undo.push_back(std::move(action));
}

Store::Transaction::Transaction()
    : changesBefore(undo.size()), writesBefore(pending.size()), errorsBefore(std::uncaught_exceptions()) {
    ++openTransactions;
}

Store::Transaction::~Transaction() noexcept(false) {
    --openTransactions;
    if (std::uncaught_exceptions() > errorsBefore) {
        TakeBack();
    } else if (openTransactions == 0) {  // else it is a part of the outer one
        try {
            Commit();
            undo.clear();
        } catch (...) {
            TakeBack();
            throw;
        }
    }
}

void Store::Transaction::Commit() const {
    if (!disk) return;
    auto first = pending.begin() + static_cast<std::ptrdiff_t>(writesBefore);
    Writes together(std::make_move_iterator(first), std::make_move_iterator(pending.end()));
    pending.erase(first, pending.end());
    disk->Add(pending);
    disk->Commit(together);
}

void Store::Transaction::TakeBack() const {
    for (; undo.size() > changesBefore; undo.pop_back()) undo.back()();
    if (pending.size() > writesBefore) pending.resize(writesBefore);
    try {
        TakenBack();
    } catch (...) {
        LogException("Store::TakenBack");
    }
}
