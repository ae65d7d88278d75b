#pragma once

#include "save/SaveRecord.h"

enum class CloudSavePayloadFormat {
    Empty,         // no save is stored
    JsonSaveData,  // also one that is refused
    LegacyBinary,  // as versions of long ago wrote it
    Unknown
};

struct CloudSavePayload {
    CloudSavePayloadFormat format = CloudSavePayloadFormat::Unknown;
    std::optional<SaveRecord> record = {};  // checked; nothing if there is an error
    std::string error = {};
    bool isNewer = false;              // a later version of the game wrote it: don't write over it
};

// The text that a player's node in the cloud holds, and the record of his progress. What comes from there can be anything: it
// is read as plain data and never throws.
class CloudSavePayloadCodec {
public:
    static std::string Encode(const SaveRecord& record);  // JSON, in the order of the fields
    static CloudSavePayload TryDecode(std::string_view payload);
    static bool IsEmpty(std::string_view payload) { return payload.empty() || payload == "0"; }
    static bool IsLegacyBinary(std::string_view payload);  // by its first bytes
};
