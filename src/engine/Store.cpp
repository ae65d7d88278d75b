#include "engine/Store.h"

#include "engine/Error.h"
#include "engine/Saved.h"
#include "engine/StoreDisk.h"

namespace {

using Value = StoreDisk::Value;
using Values = StoreDisk::Values;
using Writes = StoreDisk::Writes;

Values& Kept() {  // made on first use, since static values ask for what is stored
    static Values values;
    return values;
}
Writes pending;  // of this frame
std::vector<std::function<void()>> undo;  // the open transaction, from the end
int openTransactions = 0;
std::unique_ptr<StoreDisk> disk;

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
    disk = std::make_unique<StoreDisk>(folder, Kept());
    for (AnySaved* saved : AnySaved::all) saved->ReadAgain();
}

void Store::Close() {
    EndFrame();
    disk.reset();
    Kept().clear();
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

void Store::TrySave() {
    try {
        Save();
    } catch (const Error&) {  // logged already
    }
}

void Store::KeepCopy(const std::string& name) {
    Save();
    if (disk) disk->KeepCopy(name);
}

void Store::EndFrame() {
    if (disk && openTransactions == 0) disk->Add(pending);
}

std::string Store::DamageReport() { return disk ? disk->Damage() : ""; }
std::string Store::Problem() { return disk ? disk->Problem() : ""; }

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
