#include "engine/platform/CloudService.h"

#include <nlohmann/json.hpp>

#include "engine/DateTime.h"
#include "engine/platform/Nodes.h"

namespace {

using nlohmann::json;

void FillInServerTime(json& node) {
    if (node == CloudService::ServerTime()) node = DateTime::UtcNow().UnixMilliseconds();
    else if (node.is_object()) for (json& part : node) FillInServerTime(part);
}

class EmbeddedCloud : public CloudService {
public:
    explicit EmbeddedCloud(std::shared_ptr<Nodes> nodes) : nodes(std::move(nodes)) {}

    bool IsReady() const override { return isReady; }
    Task<CloudStatus> Prepare() override {
        co_await Reply();
        isReady = true;
        co_await Sent();
        co_return CloudStatus::Available;
    }

    std::string UserId() const override { return user; }
    Task<std::string> SignIn(std::string serverAccessCode) override {
        co_await Reply();
        user = serverAccessCode;
        co_await Sent();
        co_return user;
    }

    Task<std::string> Read(std::string path, std::string firstKey, std::string lastKey) override {
        const bool isOpen = IsOpen(path);
        co_await Reply();
        if (!isOpen) throw Error("permission denied: " + path);
        json node = nodes->Read("cloud/" + path);
        if (node.is_object()) {
            for (auto part = node.begin(); part != node.end();)
                part = part.key() < firstKey || (!lastKey.empty() && part.key() > lastKey) ? node.erase(part) : std::next(part);
        }
        co_await Sent();
        co_return node.dump();
    }

    Task<std::string> Transaction(std::string path, Update update) override {
        if (!IsOpen(path)) {
            co_await Reply();
            throw Error("permission denied: " + path);
        }
        path = "cloud/" + path;
        for (;;) {
            const json before = nodes->Read(path);
            json after = before;
            update(after);
            co_await Reply();
            FillInServerTime(after);
            if (!nodes->Replace(path, before, after)) continue;
            const std::string committed = nodes->Read(path).dump();
            co_await Sent();
            co_return committed;
        }
    }

private:
    // As a server's rules have it: each user reaches his own record, and codes by their names.
    bool IsOpen(const std::string& path) const {
        const auto end = std::min(path.find('/'), path.size());
        const std::string root = path.substr(0, end), child = path.substr(std::min(end + 1, path.size()));
        if (root == "users") return !user.empty() && child.substr(0, child.find('/')) == user;
        if (root == "coupon") return !user.empty() && !child.empty();
        return !root.empty();
    }

    std::shared_ptr<Nodes> nodes;
    std::string user;
    bool isReady = false;
};

}  // namespace

json CloudService::ServerTime() { return {{".sv", "timestamp"}}; }

std::shared_ptr<CloudService> CloudService::Embedded(std::shared_ptr<Nodes> nodes) {
    return std::make_shared<EmbeddedCloud>(std::move(nodes));
}
