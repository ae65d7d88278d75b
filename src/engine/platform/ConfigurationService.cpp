#include "engine/platform/ConfigurationService.h"

#include <nlohmann/json.hpp>

#include "engine/platform/Nodes.h"

namespace {

using nlohmann::json;

class EmbeddedConfiguration : public ConfigurationService {
public:
    explicit EmbeddedConfiguration(std::shared_ptr<Nodes> given) : nodes(std::move(given)), active(nodes->Read("configuration")) {}

    Task<> SetDefaults(std::vector<std::pair<std::string, Value>> values) override {
        co_await Reply();
        for (auto& [key, value] : values) defaults[key] = value;
    }
    Task<> Fetch(double oldest) override {
        if (last.status == FetchStatus::Success && DateTime::UtcNow() - last.time < oldest) co_return;
        last.status = FetchStatus::Failure;
        co_await Reply();
        fetched = nodes->Read("cloud/configuration");
        co_await Sent();
        last = {FetchStatus::Success, DateTime::UtcNow(), {}};
    }
    LastFetch Last() const override { return last; }
    Task<> Activate() override {
        co_await Reply();
        nodes->Write("configuration", active = fetched);
        co_await Sent();
    }

    Value Get(const std::string& key) const override {
        if (auto found = active.find(key); found != active.end()) {
            if (found->is_boolean()) return found->get<bool>();
            if (found->is_number_integer()) return found->get<std::int64_t>();
            if (found->is_number()) return found->get<double>();
            if (found->is_string()) return found->get<std::string>();
        }
        auto known = defaults.find(key);
        return known == defaults.end() ? Value() : known->second;
    }

private:
    std::shared_ptr<Nodes> nodes;
    std::map<std::string, Value> defaults;
    json active, fetched;
    LastFetch last;
};

}  // namespace

bool ConfigurationService::GetBool(const std::string& key) const {
    const Value value = Get(key);
    auto flag = std::get_if<bool>(&value);
    return flag && *flag;
}

std::shared_ptr<ConfigurationService> ConfigurationService::Embedded(std::shared_ptr<Nodes> nodes) {
    return std::make_shared<EmbeddedConfiguration>(std::move(nodes));
}
