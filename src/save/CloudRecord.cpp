#include "save/CloudRecord.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include "engine/Base64.h"
#include "engine/NewId.h"
#include "engine/ReadJson.h"
#include "engine/Saved.h"
#include "engine/platform/Platform.h"
#include "framework/LinkData.h"
#include "platform/PlatformSocial.h"
#include "save/CloudSavePayloadCodec.h"
#include "save/StoredForms.h"

using nlohmann::json;

constexpr int MaxCloudBackups = 5;
constexpr std::string_view currentSchema = "2";

static Saved<std::string> deviceId{"CloudSaveDeviceId"};

bool CloudRecord::IsEmpty() const { return problem.empty() && CloudSavePayloadCodec::IsEmpty(data); }

// ---- Whose it is ----

static std::string Digest(std::string_view text) {
    std::string digest(EVP_MAX_MD_SIZE, '\0');
    unsigned size = 0;
    EVP_Digest(text.data(), text.size(), reinterpret_cast<unsigned char*>(digest.data()), &size, EVP_sha256(), nullptr);
    digest.resize(size);
    return digest;
}

std::string CloudPayloadFingerprint::Compute(std::string_view text) { return "sha256:" + ToBase64(Digest(text)); }

std::string CloudRecord::UserId() {
    const std::string id = PlatformSocial::UserId();
    const bool isNobody = Trimmed(id).empty() || id == "0" || id == "1111" || id == "TestPlayerID";  // as the services call who has no name
    return isNobody ? "" : id;
}

// An id that can't be a node's name gets one that can.
std::string CloudSaveUserKey::Create(const std::string& userId, const std::string& provider) {
    const bool isName = std::ranges::none_of(userId, [](unsigned char sign) {
        return sign < 0x20 || sign == 0x7f || std::string_view("#$./[]").find(static_cast<char>(sign)) != std::string_view::npos;
    });
    if (isName && userId.size() <= 768) return userId;
    std::string key = "v2_";
    for (char sign : provider) {
        if (sign >= 'A' && sign <= 'Z') sign = static_cast<char>(sign - 'A' + 'a');
        if ((sign >= 'a' && sign <= 'z') || (sign >= '0' && sign <= '9') || sign == '_') key += sign;
    }
    key += key == "v2_" ? "platform_" : "_";
    for (unsigned char byte : Digest(userId)) key += fmt::format("{:02x}", byte);
    return key;
}

static std::string PathOfPlayer() {
    const std::string id = CloudRecord::UserId();
    if (id.empty()) throw Error("nobody is signed in");
    return "users/" + CloudSaveUserKey::Create(id, RecordOf<LinkData>("CloudProvider").address);
}

// ---- What lies there ----

static std::string TextOf(const json& node, const char* name) {
    const auto found = node.find(name);
    return found == node.end() || found->is_null() ? "" : found->is_string() ? found->get<std::string>() : found->dump();
}

static std::int64_t ReadRevision(const json& node) {
    const std::string text = TextOf(node, "revision");
    std::string_view digits = Trimmed(text);
    if (digits.starts_with('+')) digits.remove_prefix(1);
    std::int64_t revision = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), revision);
    return text.empty() || (error == std::errc() && end == digits.data() + digits.size() && revision >= 0) ? revision : -1;
}

static CloudRecord DecodeEnvelope(const json& node) {
    if (node.is_null()) return {};
    if (!node.is_object()) return {.revision = -1, .problem = "Cloud envelope is missing."};
    CloudRecord record{.data = TextOf(node, "data"), .revision = ReadRevision(node)};
    const std::string text = TextOf(node, "schemaVersion");
    const std::string_view schema = Trimmed(text);
    if (record.revision < 0) record.problem = "Cloud envelope revision cannot be negative.";
    else if (schema == currentSchema && record.revision == 0) record.problem = "Current cloud envelope schema requires a positive revision.";
    record.isNewer = !schema.empty() && schema != "1" && schema != currentSchema;
    if (record.isNewer) record.problem = "Unsupported cloud envelope schema version '" + std::string(schema) + "'.";
    return record;
}

Task<CloudRecord> CloudRecord::Read() {
    const std::string path = PathOfPlayer();
    co_await PlatformSocial::AuthenticateCloudWithPlatform();
    const std::string node = co_await Platform::cloud->Read(path, "data", "updatedAt");  // without the backups
    co_return DecodeEnvelope(ReadJson(node));
}

// ---- Over what was seen ----

static std::string BackupKey(std::int64_t revision) { return fmt::format("r{:020}", revision); }

static void Replace(json& node, const CloudRecord& seen, const std::string& payload, const std::string& device) {
    const CloudRecord there = DecodeEnvelope(node);
    const std::int64_t revision = there.revision;
    if (there != seen || revision < 0 || revision == std::numeric_limits<std::int64_t>::max()) return;
    if (!CloudSavePayloadCodec::IsEmpty(there.data)) {
        json& backups = node["backups"];
        if (!backups.is_object()) backups = json::object();
        backups.erase(BackupKey(revision - MaxCloudBackups));
        backups[BackupKey(revision)] = {{"data", there.data}, {"revision", revision}, {"updatedAt", node.value("updatedAt", json(0))},
                                        {"deviceId", TextOf(node, "deviceId")}, {"replacedBy", "manual-save"}};
    }
    node["data"] = payload;
    node["revision"] = revision + 1;
    node["updatedAt"] = CloudService::ServerTime();
    node["deviceId"] = device;
    node["schemaVersion"] = currentSchema;
}

Task<CloudRecord> CloudRecord::Write(std::string payload, CloudRecord seen) {
    const std::string path = PathOfPlayer();
    if (deviceId->empty()) deviceId = NewId();
    co_await PlatformSocial::AuthenticateCloudWithPlatform();
    const std::string committed = co_await Platform::cloud->Transaction(path, [seen, payload, device = deviceId()](json& node) { Replace(node, seen, payload, device); });
    co_return DecodeEnvelope(ReadJson(committed));
}
