#include "engine/platform/Nodes.h"

#include <filesystem>

#include "engine/Error.h"
#include "engine/NewId.h"
#include "engine/ReadJson.h"

using nlohmann::json;

// Every path below "a" begins with "a/", and '0' is the character after '/'.
constexpr const char* andBelow = "path = ?1 OR (path > ?1 || '/' AND path < ?1 || '0')";

Nodes::Nodes(const std::string& file) : database(file, Database::Access::Shared) {
    database.Run("CREATE TABLE IF NOT EXISTS nodes (path TEXT PRIMARY KEY, value TEXT) WITHOUT ROWID");
    Statement check(database, "PRAGMA quick_check(1)");
    if (check.Step() && check.Text(0) != "ok") throw FormatError(file + ": " + check.Text(0));
    Statement all(database, "SELECT value FROM nodes");
    while (all.Step()) static_cast<void>(ReadJson(all.Text(0)));
}

json Nodes::Read(std::string_view path) {
    json found;
    Statement leaves(database, (std::string("SELECT path, value FROM nodes WHERE ") + andBelow).c_str());
    leaves.Bind(path);
    while (leaves.Step()) {
        std::string leaf = leaves.Text(0);
        json* node = &found;
        for (std::size_t start = path.size() + 1, end; start < leaf.size(); start = end + 1) {
            end = std::min(leaf.find('/', start), leaf.size());
            node = &(*node)[leaf.substr(start, end - start)];
        }
        *node = ReadJson(leaves.Text(1));
    }
    return found;
}

void Nodes::Write(std::string_view path, const json& value) {
    Database::Transaction whole(database);
    Put(path, value);
    whole.Commit();
}

bool Nodes::Replace(std::string_view path, const json& before, const json& value) {
    Database::Transaction whole(database);
    if (Read(path) != before) return false;
    if (value != before) Put(path, value);
    whole.Commit();
    return true;
}

void Nodes::CopyTo(const std::string& copy) {
    const std::string unfinished = copy + "." + NewId();
    try {
        database.Run("VACUUM INTO ?", unfinished);
        std::filesystem::rename(unfinished, copy);
    } catch (...) {  // a full disk must not be filled further at each start
        std::error_code stays;
        std::filesystem::remove(unfinished, stays);
        throw;
    }
}

void Nodes::Put(std::string_view path, const json& value) {
    database.Run((std::string("DELETE FROM nodes WHERE ") + andBelow).c_str(), path);
    for (auto end = path.rfind('/'); end != path.npos && end > 0; end = path.rfind('/', end - 1))
        database.Run("DELETE FROM nodes WHERE path = ?", path.substr(0, end));  // a value can't have parts
    Insert(std::string(path), value);
}

void Nodes::Insert(const std::string& path, const json& value) {
    if (value.is_object()) {
        for (auto& [name, part] : value.items()) Insert(path + '/' + name, part);
    } else if (!value.is_null()) {
        database.Run("INSERT INTO nodes VALUES (?, ?)", path, value.dump());
    }
}
