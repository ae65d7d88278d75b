#include "engine/Store.h"

#include "engine/Error.h"
#include "engine/StoreDisk.h"

namespace {

using Value = StoreDisk::Value;
using Values = StoreDisk::Values;
using Writes = StoreDisk::Writes;

Values values;
Writes pending;  // of this frame
Writes changes;  // in the open transaction, with the values before
int openTransactions = 0;
std::unique_ptr<StoreDisk> disk;

void Change(std::string_view key, std::optional<Value> value) {
    auto found = values.find(key);
    std::optional<Value> before = found == values.end() ? std::nullopt : std::optional(found->second);
    if (value == before) return;
    if (openTransactions > 0) changes.push_back({std::string(key), std::move(before)});
    if (disk) pending.push_back({std::string(key), value});
    if (!value) values.erase(found);
    else if (found != values.end()) found->second = std::move(*value);
    else values.emplace(key, std::move(*value));
}

template <class T>
const T* Find(std::string_view key) {
    auto found = values.find(key);
    return found == values.end() ? nullptr : std::get_if<T>(&found->second);
}

}  // namespace

void Store::Open(const std::string& folder) {
    Close();
    disk = std::make_unique<StoreDisk>(folder, values);
}

void Store::Close() {
    EndFrame();
    disk.reset();
    values.clear();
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

bool Store::Has(std::string_view key) { return values.contains(key); }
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

std::string Store::DamageReport() { return disk ? disk->Damage() : ""; }
std::string Store::Problem() { return disk ? disk->Problem() : ""; }

Store::Transaction::Transaction()
    : changesBefore(changes.size()), writesBefore(pending.size()), errorsBefore(std::uncaught_exceptions()) {
    ++openTransactions;
}

Store::Transaction::~Transaction() noexcept(false) {
    --openTransactions;
    if (std::uncaught_exceptions() > errorsBefore) {
        TakeBack();
    } else if (openTransactions == 0) {  // else it is a part of the outer one
        try {
            Commit();
            changes.clear();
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
    for (; changes.size() > changesBefore; changes.pop_back()) {
        auto& [key, value] = changes.back();
        if (value) values.insert_or_assign(key, std::move(*value));
        else values.erase(key);
    }
    if (pending.size() > writesBefore) pending.resize(writesBefore);
    try {
        TakenBack();
    } catch (...) {
        LogException("Store::TakenBack");
    }
}
