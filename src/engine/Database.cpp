#include "engine/Database.h"

#include <sqlite3.h>

#include <chrono>
#include <thread>

bool DatabaseError::IsDamage() const { return (code & 0xff) == SQLITE_CORRUPT || (code & 0xff) == SQLITE_NOTADB; }
bool DatabaseError::IsInUse() const { return (code & 0xff) == SQLITE_BUSY; }

Database::Database(const std::string& file, Access access) : file(file) {
    std::string address = "file:";
    for (char c : file) {
        if (std::strchr("%?#", c)) address += '%', address += "0123456789abcdef"[c >> 4], address += "0123456789abcdef"[c & 15];
        else address += c;
    }
    int flags = SQLITE_OPEN_URI | SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE;
    if (access == Access::Read) address += "?immutable=1", flags = SQLITE_OPEN_URI | SQLITE_OPEN_READONLY;
    try {
        if (sqlite3_open_v2(address.c_str(), &handle, flags, nullptr) != SQLITE_OK) Throw();
        sqlite3_extended_result_codes(handle, true);
        if (access != Access::Write && access != Access::Shared) return;
        sqlite3_busy_timeout(handle, access == Access::Shared ? 1000 : 0);
        // A commit is one write at the end of a log, and it is on the disk when it returns. The lock tells a second
        // process that the file is in use.
        if (access == Access::Write) Run("PRAGMA locking_mode = EXCLUSIVE");
        for (int attempt = 1;; ++attempt) {
            try {
                Run("PRAGMA journal_mode = WAL");
                break;
            } catch (const DatabaseError& error) {  // SQLite itself does not wait here for another one that begins
                if (access == Access::Write || !error.IsInUse() || attempt == 50) throw;
                std::this_thread::sleep_for(std::chrono::milliseconds(20));
            }
        }
        Run("PRAGMA synchronous = FULL");
    } catch (...) {
        sqlite3_close_v2(handle);
        throw;
    }
}

Database::~Database() { sqlite3_close_v2(handle); }

void Database::Throw() const {
    int code = handle ? sqlite3_extended_errcode(handle) : SQLITE_NOMEM;
    throw DatabaseError(file + ": " + (handle ? sqlite3_errmsg(handle) : "out of memory"), code);
}

Database::Transaction::Transaction(Database& database) : database(database) { database.Run("BEGIN IMMEDIATE"); }

void Database::Transaction::Commit() {
    database.Run("COMMIT");
    isOpen = false;
}

Database::Transaction::~Transaction() {
    // After some errors SQLite has done so itself, and says that there is nothing to roll back.
    if (isOpen) sqlite3_exec(database.handle, "ROLLBACK", nullptr, nullptr, nullptr);
}

Statement::Statement(Database& database, const char* sql) : database(database) {
    if (sqlite3_prepare_v2(database.handle, sql, -1, &handle, nullptr) != SQLITE_OK) database.Throw();
}

Statement::~Statement() { sqlite3_finalize(handle); }

bool Statement::Step() {
    int result = sqlite3_step(handle);
    if (result != SQLITE_ROW && result != SQLITE_DONE) database.Throw();
    return result == SQLITE_ROW;
}

void Statement::Reset() { sqlite3_reset(handle); }

Statement::Kind Statement::KindOf(int column) const {
    switch (sqlite3_column_type(handle, column)) {
        case SQLITE_INTEGER: return Kind::Int;
        case SQLITE_FLOAT: return Kind::Float;
        case SQLITE_TEXT: return Kind::Text;
        default: return Kind::Other;
    }
}

std::int64_t Statement::Int(int column) const { return sqlite3_column_int64(handle, column); }
double Statement::Float(int column) const { return sqlite3_column_double(handle, column); }

std::string Statement::Text(int column) const {
    const void* text = sqlite3_column_blob(handle, column);
    auto size = static_cast<std::size_t>(sqlite3_column_bytes(handle, column));
    return text ? std::string(static_cast<const char*>(text), size) : std::string();
}

void Statement::Put(int place, std::int64_t value) { sqlite3_bind_int64(handle, place, value); }
void Statement::Put(int place, double value) { sqlite3_bind_double(handle, place, value); }
void Statement::Put(int place, std::string_view value) {
    sqlite3_bind_text(handle, place, value.data() ? value.data() : "", static_cast<int>(value.size()), SQLITE_TRANSIENT);
}
