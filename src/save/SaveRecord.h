#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

// The whole progress of a player as texts by name, as it lies in the cloud. It is made of what the store holds and goes back
// there, whichever scene is open and whichever managers live:
//
//     const std::string payload = CloudSavePayloadCodec::Encode(Snapshot());
//
//     const CloudSavePayload loaded = CloudSavePayloadCodec::TryDecode(payload);
//     if (!loaded.record) return Refuse(loaded.error);
//     Install(*loaded.record, [&] { ... });  // then the game starts again from the splash
//
// What it consists of is the table in SaveFields.cpp.
using SaveRecord = std::map<std::string, std::string, std::less<>>;

SaveRecord Snapshot();

// Writes what the record has; what it lacks, or what can't be read, stays as it is on this device. What is done `alongside`,
// such as the end of a claim, is stored with it or not at all. An error, also of the disk, leaves everything as it was.
void Install(const SaveRecord& record, const std::function<void()>& alongside = [] {});

struct SaveField {
    enum class Need { No, Present, Text };           // Present: may be an empty text, but must not be missing
    enum class Check { No, Whole, Count };           // is refused if it isn't such a number

    std::string name;                                // in the record
    std::vector<std::string> keys;                   // in the store
    std::function<std::string()> read;               // from the store, as the record has it
    std::function<void(const std::string&)> write;   // into the store; what can't be read changes nothing
    Check check = Check::No;
    Need need = Need::No, oldNeed = Need::No;        // the second: in a record of the times before they had a version

    SaveField Required(Need how = Need::Text) const;
    SaveField AlwaysRequired(Need how = Need::Text) const;
    SaveField Checked(Check how) const;
};

const std::vector<SaveField>& SaveFields();          // in the record's order
