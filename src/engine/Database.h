#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/Error.h"

struct sqlite3;
struct sqlite3_stmt;

struct DatabaseError : Error {
    DatabaseError(const std::string& problem, int code) : Error(problem), code(code) {}
    bool IsDamage() const;  // the file itself is broken
    bool IsInUse() const;   // by another process
    int code;
};

// A file of tables. One connection owns the file until it is closed, unless it is shared.
class Database {
public:
    enum class Access { Write, Shared, Read, Plain };  // shared: with other processes. Read: as it lies there, also in a folder that nobody may write to. Plain: one file without a log
    explicit Database(const std::string& file, Access access = Access::Write);
    Database(const Database&) = delete;
    ~Database();

    template <class... Values>
    void Run(const char* sql, const Values&... values);

    // What is written during its life arrives whole, and only if it is committed.
    class Transaction {
    public:
        explicit Transaction(Database& database);
        Transaction(const Transaction&) = delete;
        ~Transaction();
        void Commit();

    private:
        Database& database;
        bool isOpen = true;
    };

private:
    friend class Statement;
    [[noreturn]] void Throw() const;
    std::string file;
    sqlite3* handle = nullptr;
};

// Values go into the question marks, never into the text of a statement.
//
//     Statement best(database, "SELECT player, score FROM scores WHERE board = ?");
//     best.Bind(board);
//     while (best.Step()) Show(best.Text(0), best.Int(1));
class Statement {
public:
    Statement(Database& database, const char* sql);
    Statement(const Statement&) = delete;
    ~Statement();

    template <class... Values>
    Statement& Bind(const Values&... values) {
        Reset();
        int place = 0;
        (Put(++place, values), ...);
        return *this;
    }
    bool Step();  // to the next row
    template <class... Values>
    void Run(const Values&... values) {
        Bind(values...);
        while (Step()) {}
        Reset();
    }

    enum class Kind { Int, Float, Text, Other };
    Kind KindOf(int column) const;
    std::int64_t Int(int column) const;
    double Float(int column) const;
    std::string Text(int column) const;

private:
    void Reset();
    void Put(int place, std::int64_t value);
    void Put(int place, int value) { Put(place, std::int64_t{value}); }
    void Put(int place, double value);
    void Put(int place, std::string_view value);
    void Put(int place, const std::string& value) { Put(place, std::string_view(value)); }
    void Put(int place, const char* value) { Put(place, std::string_view(value)); }
    Database& database;
    sqlite3_stmt* handle = nullptr;
};

template <class... Values>
void Database::Run(const char* sql, const Values&... values) { Statement(*this, sql).Run(values...); }
