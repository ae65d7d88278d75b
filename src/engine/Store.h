#pragma once

#include <string>
#include <string_view>

#include "engine/Event.h"

// The player's values, kept between runs. All of them lie in memory, so that reading costs a look-up, and a write is
// seen at once. On the disk, what was written in one frame arrives whole or not at all, however the process ends.
//
//     Store::SetInt("Coins", coins);
//     Store::Save();  // for what must never be lost, such as a purchase
//
// When a price and what it buys pass through several rules that each save, a transaction makes them one:
//
//     Store::Transaction purchase;
//     purse.Pay(price);
//     shelf.Add(plant);
//
// Its end commits. An error that leaves it takes back all that was written in it.
//
// A key that holds another type than asked for counts as missing. A bool is a number that is 0 or not, and a whole
// number can be read as a float.
class Store {
public:
    // Throws when there are values that it may not read, or another game holds them: this one must not go on as if they
    // were gone. Until it is open, the store lives in memory alone, as it does in most tests.
    static void Open(const std::string& folder);
    static void Close();  // commits, then forgets everything

    static int GetInt(std::string_view key, int otherwise = 0);
    static float GetFloat(std::string_view key, float otherwise = 0);
    static bool GetBool(std::string_view key, bool otherwise = false);
    static std::string GetText(std::string_view key, std::string_view otherwise = {});
    static bool Has(std::string_view key);

    static void SetInt(std::string_view key, int value);
    static void SetFloat(std::string_view key, float value);
    static void SetBool(std::string_view key, bool value);
    static void SetText(std::string_view key, std::string_view value);
    static void Delete(std::string_view key);

    static void Save();      // returns when all is on the disk, else throws and tries again later
    static void TrySave();   // the same for who goes on in any case
    static void KeepCopy(const std::string& name);  // of all values, as a file beside the store: for when they are replaced
    static void EndFrame();  // hands the frame's writes to the thread that commits them

    // What was damaged when the store was opened, and what became of it; else empty.
    static std::string DamageReport();
    // Why nothing can be saved at the moment, such as a full disk; else empty. It is tried again every second.
    static std::string Problem();

    // Raised when writes were taken back, for who shows values or follows them.
    static inline Event<> TakenBack;
    // Puts back what a transaction changed beside the store, if one is open and fails.
    static void IfTakenBack(std::function<void()> action);

    // Belongs into a function that does not wait.
    class [[nodiscard]] Transaction {
    public:
        Transaction();
        Transaction(const Transaction&) = delete;
        ~Transaction() noexcept(false);  // throws when the commit fails, after taking everything back

    private:
        void Commit() const;
        void TakeBack() const;
        std::size_t changesBefore, writesBefore;
        int errorsBefore;
    };
};
