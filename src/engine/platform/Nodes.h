#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>

#include "engine/Database.h"

// A tree of values in a file, each node found by its path, as in "users/4711/revision". The embedded services keep
// there what a platform would keep on its servers. Several games may share the file, and a value that is written is on the
// disk. Empty nodes do not exist.
class Nodes {
public:
    explicit Nodes(const std::string& file);  // throws when any of it can't be read
    nlohmann::json Read(std::string_view path);
    void Write(std::string_view path, const nlohmann::json& value);  // replaces all below; null removes it
    bool Replace(std::string_view path, const nlohmann::json& before, const nlohmann::json& value);  // unless another came between
    void CopyTo(const std::string& copy);

private:
    void Put(std::string_view path, const nlohmann::json& value);
    void Insert(const std::string& path, const nlohmann::json& value);
    Database database;
};
