#include "engine/StoreDisk.h"

#include <fcntl.h>
#include <fmt/chrono.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <fstream>

#include "engine/Database.h"
#include "engine/Error.h"
#include "engine/Log.h"

namespace fs = std::filesystem;

namespace {

using Value = StoreDisk::Value;
using Values = StoreDisk::Values;

constexpr auto rest = std::chrono::seconds(1);  // between two commits that nobody waits for
constexpr std::size_t keptCopies = 5;           // of one name

[[noreturn]] void Throw(const std::string& file) { throw Error(file + ": " + std::strerror(errno)); }

// ---- A line: its kind and key, the value, a checksum ----

std::string Sum(std::string_view text) {
    std::uint32_t sum = 2'166'136'261;  // FNV-1a: one changed byte always changes it
    for (char c : text) sum = (sum ^ static_cast<unsigned char>(c)) * 16'777'619;
    return fmt::format("{:08x}", sum);
}

std::string Escape(std::string_view text) {
    std::string escaped;
    for (char c : text) {
        if (c == '\\') escaped += "\\\\";
        else if (c == '\n') escaped += "\\n";
        else if (c == '\t') escaped += "\\t";
        else escaped += c;
    }
    return escaped;
}

std::string Plain(std::string_view escaped) {
    std::string text;
    for (std::size_t i = 0; i < escaped.size(); ++i) {
        if (escaped[i] != '\\' || i + 1 == escaped.size()) text += escaped[i];
        else if (char c = escaped[++i]; c == 'n') text += '\n';
        else text += c == 't' ? '\t' : c;
    }
    return text;
}

enum Kind : char { Whole = 'i', Float = 'f', Text = 't', End = '=' };  // End: how many values, and the commit's number

std::string Line(char kind, std::string_view key, const std::string& value) {
    const std::string line = kind + Escape(key) + '\t' + value + '\t';
    return line + Sum(line) + '\n';
}

std::string LineOf(const std::string& key, const Value& value) {
    if (auto whole = std::get_if<std::int64_t>(&value)) return Line(Whole, key, std::to_string(*whole));
    if (auto number = std::get_if<double>(&value)) return Line(Float, key, fmt::format("{}", *number));
    return Line(Text, key, Escape(std::get<std::string>(value)));
}

template <class T>
T NumberOf(std::string_view text) {
    T number{};
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

// ---- A file ----

struct Copy {
    Values values;
    std::int64_t number = 0;
    bool exists = false, isWhole = false;
};

Copy ReadCopy(const std::string& file) {
    Copy copy;
    std::ifstream stream(file, std::ios::binary);
    if (!stream) {
        if (fs::exists(file)) Throw(file);  // the game must not go on as if its values were gone
        return copy;
    }
    copy.exists = true;
    bool isBroken = false;
    for (std::string text; std::getline(stream, text);) {
        const std::string_view line = text;
        const auto key = line.find('\t'), sum = line.rfind('\t') + 1;
        if (stream.eof() || copy.isWhole || key == line.npos || key + 1 >= sum || line.substr(sum) != Sum(line.substr(0, sum))) {
            isBroken = true;
            continue;
        }
        const std::string name = Plain(line.substr(1, key - 1));
        const std::string_view value = line.substr(key + 1, sum - key - 2);
        switch (line[0]) {
            case Whole: copy.values[name] = NumberOf<std::int64_t>(value); break;
            case Float: copy.values[name] = NumberOf<double>(value); break;
            case Text: copy.values[name] = Plain(value); break;
            case End:
                copy.number = NumberOf<std::int64_t>(value);
                copy.isWhole = name == std::to_string(copy.values.size());
        }
    }
    copy.isWhole &= !isBroken;
    return copy;
}

// ---- The table for other programs ----

// SQLite counts each change of a file in its head. What the game wrote notes that count beside it.
struct Head { std::uint32_t changes = 0, noted = 0; };
Head HeadOf(const std::string& file) {
    std::ifstream stream(file, std::ios::binary);
    auto read = [&](int place) {
        unsigned char bytes[4]{};
        stream.seekg(place).read(reinterpret_cast<char*>(bytes), sizeof bytes);
        return std::uint32_t{bytes[0]} << 24 | std::uint32_t{bytes[1]} << 16 | std::uint32_t{bytes[2]} << 8 | bytes[3];
    };
    return {read(24), read(60)};
}

Values ReadEntries(const std::string& file) {
    Values values;
    Database database(file, Database::Access::Read);
    Statement all(database, "SELECT key, value FROM entries");
    while (all.Step()) {
        Value& value = values[all.Text(0)];
        switch (all.KindOf(1)) {
            case Statement::Kind::Int: value = all.Int(1); break;
            case Statement::Kind::Float: value = all.Float(1); break;
            default: value = all.Text(1);
        }
    }
    return values;
}

void Apply(StoreDisk::Writes& writes, Values& values) {
    for (auto& [key, value] : writes) {
        if (value) values.insert_or_assign(key, std::move(*value));
        else values.erase(key);
    }
}

}  // namespace

static std::string Date() { return fmt::format("{:%Y%m%d-%H%M%S}", fmt::localtime(std::time(nullptr))); }

StoreDisk::StoreDisk(const std::string& folder, Values& values) : folder(folder) {
    try {
        Own();
    } catch (const InvalidOperationError&) {
        throw;
    } catch (const Error& error) {
        problem = error.what();  // the game goes on, and the first commit tries again
        Log::Warning("nothing can be saved: " + problem);
    }
    Read();
    values = content;
    thread = std::thread([this] { Work(); });
}

StoreDisk::~StoreDisk() {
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
    try {
        if (directory >= 0 && !content.empty()) WriteTable();
    } catch (const std::exception& error) {
        Log::Warning(std::string("other programs can't read the saved game: ") + error.what());
    }
    if (directory >= 0) close(directory);
}

void StoreDisk::Own() {
    if (directory >= 0) return;
    if (folder.empty()) throw Error("the device has no folder for it");
    std::error_code saidBelow;
    fs::create_directories(folder, saidBelow);
    const int opened = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (opened < 0) Throw(folder);
    if (flock(opened, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        close(opened);
        throw AlreadyRunningError("the game is already running with the save in " + folder);
    }
    directory = opened;
}

std::string StoreDisk::FileOf(std::int64_t commit) const { return folder + (commit % 2 ? "/store.1" : "/store.2"); }

// True: it holds newer values than the other files.
bool StoreDisk::ReadTable() {
    const std::string file = folder + "/store.db";
    if (!fs::exists(file)) return false;
    std::error_code isGone;
    const auto written = fs::last_write_time(file);
    bool isOnly = true;
    for (int i : {0, 1}) {
        const auto other = fs::last_write_time(FileOf(i), isGone);
        if (isGone) continue;
        isOnly = false;
        if (written < other) return false;
    }
    if (const Head head = HeadOf(file); !isOnly && head.changes == head.noted) return false;
    try {
        content = ReadEntries(file);
        return isDue = true;
    } catch (const DatabaseError& error) {
        if (isOnly) Log::Error("the saved game was damaged: " + (damage = error.what()));
        return false;
    }
}

void StoreDisk::WriteTable() const {
    const std::string unfinished = folder + "/store.db.new", table = folder + "/store.db";
    std::error_code isGone;
    for (const char* part : {"", "-wal", "-shm", "-journal"}) fs::remove(unfinished + part, isGone);
    {
        Database database(unfinished, Database::Access::Plain);
        database.Run("PRAGMA synchronous = OFF");  // nothing is lost with it
        database.Run("CREATE TABLE entries (key TEXT PRIMARY KEY, value) WITHOUT ROWID");
        Database::Transaction all(database);
        Statement put(database, "INSERT INTO entries VALUES (?, ?)");
        for (auto& [key, value] : content) std::visit([&](const auto& it) { put.Run(key, it); }, value);
        all.Commit();
    }
    {
        Database database(unfinished, Database::Access::Plain);
        database.Run(("PRAGMA user_version = " + std::to_string(HeadOf(unfinished).changes + 1)).c_str());
    }
    fs::rename(unfinished, table);
}

void StoreDisk::Read() {
    Copy copies[] = {ReadCopy(FileOf(0)), ReadCopy(FileOf(1))};
    number = std::max(copies[0].number, copies[1].number);
    if (ReadTable() || (!copies[0].exists && !copies[1].exists)) return;
    // The newest whole one. Without any, what is left of both; what neither has is as the game last ended.
    auto& [older, newer] = copies;
    if (std::pair(older.isWhole, older.number) > std::pair(newer.isWhole, newer.number)) std::swap(older, newer);
    content = std::move(newer.values);
    if (!newer.isWhole) {
        content.merge(older.values);
        try {
            content.merge(ReadEntries(folder + "/store.db"));
        } catch (const DatabaseError&) {  // gone or damaged, too
        }
    }
    number = std::max(newer.number, older.number);
    if (newer.isWhole && (older.isWhole || (!older.exists && number == 1))) return;

    damage = newer.isWhole ? "all but the last change is there" : "what could still be read is there";
    const std::string date = ".damaged-" + Date();
    for (int i : {0, 1}) {
        if (newer.isWhole && i == newer.number % 2) continue;
        std::error_code isGone;
        fs::rename(FileOf(i), FileOf(i) + date, isGone);  // kept for those who can do better
        damage += "; " + FileOf(i) + (isGone ? " is gone" : " was put aside as " + FileOf(i) + date);
    }
    if (newer.isWhole) number = newer.number;
    isDue = true;
    Log::Error("the saved game was damaged: " + damage);
}

void StoreDisk::Add(Writes& writes) {
    if (writes.empty()) return;
    {
        std::lock_guard lock(mutex);
        std::ranges::move(writes, std::back_inserter(waiting));
    }
    writes.clear();
    changed.notify_one();
}

void StoreDisk::Commit(const Writes& together) {
    std::lock_guard one(committing);
    Writes added;
    {
        std::lock_guard lock(mutex);
        added.swap(waiting);
    }
    isDue |= !added.empty();
    Apply(added, content);
    if (!isDue && together.empty()) return;
    std::string failure;
    try {
        Values all = content;
        Writes last = together;
        Apply(last, all);
        WriteFile(all);
        content = std::move(all);
        isDue = false;
    } catch (const std::exception& error) {
        failure = error.what();
    }
    std::lock_guard lock(mutex);
    if (!failure.empty() && problem != failure) Log::Error("not saved yet: " + failure);
    problem = failure;
    if (!failure.empty()) throw Error(failure);
}

void StoreDisk::KeepCopy(const std::string& name) {
    std::lock_guard one(committing);
    if (number == 0) return;
    const std::string begin = "store." + name + "-", copy = folder + "/" + begin + Date();
    std::error_code problemOfCopy, stays;
    if (!fs::copy_file(FileOf(number), copy, fs::copy_options::overwrite_existing, problemOfCopy)) {
        fs::remove(copy, stays);  // half of it may be there
        throw Error(folder + ": " + problemOfCopy.message());
    }
    std::vector<std::string> older;  // by a clock that may have been wrong, so the new one isn't asked for its date
    for (const auto& file : fs::directory_iterator(folder, stays))
        if (file.path() != copy && file.path().filename().string().starts_with(begin)) older.push_back(file.path());
    std::ranges::sort(older, std::greater<>());
    for (std::size_t i = keptCopies - 1; i < older.size(); ++i) fs::remove(older[i], stays);
}

std::string StoreDisk::Problem() {
    std::lock_guard lock(mutex);
    return problem;
}

void StoreDisk::WriteFile(const Values& all) {
    std::vector<std::string> lines;
    for (auto& [key, value] : all) lines.push_back(LineOf(key, value));
    std::ranges::sort(lines);  // for people
    lines.push_back(Line(End, std::to_string(all.size()), std::to_string(number + 1)));
    std::string text;
    for (const std::string& line : lines) text += line;

    Own();
    const std::string unfinished = folder + "/store.new";
    const int file = open(unfinished.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (file < 0) Throw(unfinished);
    std::size_t written = 0;
    for (ssize_t part = 1; written < text.size() && part > 0; written += static_cast<std::size_t>(std::max<ssize_t>(part, 0)))
        part = write(file, text.data() + written, text.size() - written);
    const bool isSafe = written == text.size() && fsync(file) == 0;
    const int error = errno;
    close(file);
    errno = error;
    if (!isSafe || rename(unfinished.c_str(), FileOf(number + 1).c_str()) != 0) Throw(unfinished);
    fsync(directory);  // else the new name may not outlive a power cut
    if (++number == 1) WriteFile(all);  // from now on a missing file is a loss
}

void StoreDisk::Work() {
    std::unique_lock lock(mutex);
    while (!isClosing) {
        lock.unlock();
        try {
            Commit();
        } catch (const Error&) {  // logged, and tried again
        }
        lock.lock();
        changed.wait_for(lock, rest, [this] { return isClosing; });
        changed.wait(lock, [this] { return isClosing || !waiting.empty() || !problem.empty(); });
    }
}
