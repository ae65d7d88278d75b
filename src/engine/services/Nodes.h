#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>

#include "engine/Database.h"

// A tree of values in a file, each node found by its path, as in "users/4711/revision". The embedded services keep
// there what a platform would keep on its servers. Empty nodes do not exist.
class Nodes {
public:
    explicit Nodes(const std::string& file);  // ":memory:" is none. Throws when any of it can't be read
    nlohmann::json Read(std::string_view path);
    void Write(std::string_view path, const nlohmann::json& value);  // replaces all below; null removes it

private:
    void Insert(const std::string& path, const nlohmann::json& value);
    Database database;
};
