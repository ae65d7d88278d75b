#include "engine/services/CloudService.h"

#include <nlohmann/json.hpp>

#include "engine/DateTime.h"
#include "engine/services/Nodes.h"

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
        co_return CloudStatus::Available;
    }

    std::string UserId() const override { return user; }
    Task<std::string> SignIn(std::string serverAccessCode) override {
        co_await Reply();
        co_return user = serverAccessCode;
    }

    Task<std::string> Read(std::string path, std::string firstKey, std::string lastKey) override {
        co_await Reply();
        json node = nodes->Read("cloud/" + path);
        if (node.is_object()) {
            for (auto part = node.begin(); part != node.end();)
                part = part.key() < firstKey || (!lastKey.empty() && part.key() > lastKey) ? node.erase(part) : std::next(part);
        }
        co_return node.dump();
    }

    Task<std::string> Transaction(std::string path, Update update) override {
        path = "cloud/" + path;
        for (;;) {
            const json before = nodes->Read(path);
            json after = before;
            update(after);
            co_await Reply();
            if (nodes->Read(path) != before) continue;
            FillInServerTime(after);
            nodes->Write(path, after);
            co_return nodes->Read(path).dump();
        }
    }

private:
    std::shared_ptr<Nodes> nodes;
    std::string user;
    bool isReady = false;
};

}  // namespace

json CloudService::ServerTime() { return {{".sv", "timestamp"}}; }

std::shared_ptr<CloudService> CloudService::Embedded(std::shared_ptr<Nodes> nodes) {
    return std::make_shared<EmbeddedCloud>(std::move(nodes));
}
