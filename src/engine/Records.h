#pragma once

#include "engine/Fields.h"

// Records hold the numbers that designers tune. All of one class stand in one file, content/records/PlantData.xml:
//
//     <PlantData>
//         <Tulip height="8" growth="1.2"/>
//         <Ivy height="4"/>
//     </PlantData>
//
// A component has FIELD(const PlantData*, data), and its content says data="Tulip". Code asks for
// RecordOf<PlantData>("Tulip"); where a class has but one record, called Default, RecordOf<SoilData>() gives it.
// Records are read when first asked for, and stay. A wrong one is left out, and the log says what is wrong with it.
template <class T>
struct NamedRecord {
    std::string name;
    T record;
};

template <class T>
constexpr std::string_view TypeName() {
    std::string_view function = __PRETTY_FUNCTION__;  // "... [T = PlantData]"
    return function.substr(function.rfind(' ') + 1, function.size() - function.rfind(' ') - 2);
}

// Calls `read` for each record of the class's file, then logs what was wrong.
void ReadRecords(std::string_view type, const std::function<void(Loading&, const Value&)>& read);
[[noreturn]] void ThrowNoRecord(std::string_view type, std::string_view name);

template <class T>
const std::vector<NamedRecord<T>>& AllRecords() {
    static const std::vector<NamedRecord<T>> all = [] {
        std::vector<NamedRecord<T>> records;
        ReadRecords(TypeName<T>(), [&](Loading& loading, const Value& value) {
            const std::size_t problems = loading.problems.size();
            Read(loading, value, records.emplace_back(value.name, T{}).record);
            if (loading.problems.size() > problems) records.pop_back();
        });
        return records;
    }();
    return all;
}

template <class T>
const T* FindRecord(std::string_view name) {
    auto found = std::ranges::find(AllRecords<T>(), name, &NamedRecord<T>::name);
    return found == AllRecords<T>().end() ? nullptr : &found->record;
}

template <class T>
const T& RecordOf(std::string_view name = "Default") {
    if (auto record = FindRecord<T>(name)) return *record;
    ThrowNoRecord(TypeName<T>(), name);
}

template <Record T>
void Read(Loading& loading, const Value& value, const T*& field) {
    field = FindRecord<T>(value.text);
    if (!field) loading.Problem(value, "no " + std::string(TypeName<T>()) + " " + value.text);
}
