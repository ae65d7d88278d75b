#include "save/CloudSavePayloadCodec.h"

#include "engine/Base64.h"
#include "engine/Error.h"
#include "engine/ReadJson.h"
#include "framework/Logger.h"
#include "save/LegacySave.h"
#include "save/StoredForms.h"

constexpr std::string_view currentSaveVersion = "2";
constexpr std::size_t maxLegacyPayloadBytes = 4'194'304, maxLegacyPayloadCharacters = 5'592'408;  // as Base64

std::string CloudSavePayloadCodec::Encode(const SaveRecord& record) {
    nlohmann::ordered_json payload{{"SaveVersion", currentSaveVersion}};
    for (const SaveField& field : SaveFields())
        if (auto text = record.find(field.name); text != record.end()) payload[field.name] = text->second;
    return payload.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

// ---- What may come back ----

static std::string_view TextOf(const SaveRecord& record, std::string_view name) {
    const auto text = record.find(name);
    return text == record.end() ? std::string_view() : text->second;
}

// For a message of one line.
static std::string Shown(const SaveRecord& record, const char* name) {
    if (!record.contains(name)) return "<null>";
    const std::string_view text = TextOf(record, name);
    std::string shown = "'";
    for (char sign : text.substr(0, 64)) {
        constexpr std::string_view special = "\\'\r\n\t", letters = "\\'rnt";
        const std::size_t at = special.find(sign);
        shown.append(at == special.npos ? "" : "\\").push_back(at == special.npos ? sign : letters[at]);
    }
    return shown + (text.size() > 64 ? "...'" : "'");
}

static void CheckRecord(const SaveRecord& record) {
    const auto version = record.find("SaveVersion");
    const bool isOld = version == record.end();
    if (!isOld && version->second != currentSaveVersion) throw FormatError("Unsupported cloud save version " + Shown(record, "SaveVersion") + ".");

    for (const SaveField& field : SaveFields()) {
        const SaveField::Need need = isOld ? field.oldNeed : field.need;
        if ((need != SaveField::Need::No && !record.contains(field.name)) ||
            (need == SaveField::Need::Text && Trimmed(TextOf(record, field.name)).empty()))
            throw FormatError("Cloud payload is missing required field '" + field.name + "'.");
    }
    for (const SaveField& field : SaveFields())
        if (field.check == SaveField::Check::Count && !ReadCount(TextOf(record, field.name)))
            throw FormatError("Cloud payload field '" + field.name + "' must be a non-negative integer.");
    if (!ReadPlayedTime(TextOf(record, "PlayTime"), TextOf(record, "PlayTimeHour")))
        throw FormatError("Cloud payload play time must be non-negative and fit the supported hour range. PlayTime=" +
                          Shown(record, "PlayTime") + ", PlayTimeHour=" + Shown(record, "PlayTimeHour") + ".");
    for (const SaveField& field : SaveFields())
        if (const auto text = TextOf(record, field.name); field.check == SaveField::Check::Whole && !text.empty() && !ReadExactWhole(text))
            throw FormatError("Cloud payload field '" + field.name + "' must be a 32-bit integer.");
}

static bool IsJson(std::string_view payload) {
    payload = Trimmed(payload);
    return payload.starts_with('{') || payload.starts_with('[');
}

static SaveRecord ReadMembers(std::string_view payload, bool& isNewer) {
    if (!Trimmed(payload).starts_with('{')) throw FormatError("JSON cloud payload must be an object.");
    SaveRecord record;
    try {
        const auto members = ReadJson(payload);
        if (const auto version = members.find("SaveVersion"); version != members.end())  // first, since a later one may have more than texts
            isNewer = ReadCount(version->is_string() ? version->get<std::string>() : version->dump()) > ReadCount(currentSaveVersion);
        for (const auto& [name, value] : members.items())
            if (!value.is_null()) record[name] = value.get<std::string>();
    } catch (const nlohmann::json::exception& error) {
        const std::string_view reason = error.what();
        throw FormatError("JSON cloud payload could not be parsed: " + std::string(reason.substr(0, reason.find("; last read"))));
    }
    return record;
}

static SaveRecord ReadLegacy(std::string_view payload) {
    const char* tooLarge = "Legacy cloud payload exceeds the supported size.";
    if (payload.size() > maxLegacyPayloadCharacters) throw FormatError(tooLarge);
    const std::string bytes = FromBase64(Trimmed(payload));
    if (bytes.size() > maxLegacyPayloadBytes) throw FormatError(tooLarge);
    if (!HasBinaryFormatterHeader(bytes)) throw FormatError("Legacy cloud payload has an invalid header.");
    return ReadLegacySave(bytes);
}

bool CloudSavePayloadCodec::IsLegacyBinary(std::string_view payload) {
    if (IsEmpty(payload) || IsJson(payload) || payload.size() > maxLegacyPayloadCharacters) return false;
    try {
        return HasBinaryFormatterHeader(FromBase64(Trimmed(payload)));
    } catch (const FormatError&) {  // none at all
        return false;
    }
}

CloudSavePayload CloudSavePayloadCodec::TryDecode(std::string_view payload) {
    using enum CloudSavePayloadFormat;
    if (IsEmpty(payload)) return {.format = Empty, .error = "Cloud payload is empty."};
    const bool isJson = IsJson(payload);
    CloudSavePayload result{.format = isJson ? JsonSaveData : Unknown};
    try {
        SaveRecord record = isJson ? ReadMembers(payload, result.isNewer) : ReadLegacy(payload);
        if (auto older = record.extract("PlayerSkin_")) record.try_emplace("PlayerSkin", std::move(older.mapped()));
        CheckRecord(record);
        record.erase("SaveVersion");
        result.record = std::move(record);
        if (!isJson) result.format = LegacyBinary;
    } catch (const Error& error) {
        result.error = error.what();
        Logger::Warning("[CloudSavePayloadReader] " + result.error);
    }
    return result;
}
