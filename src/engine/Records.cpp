#include "engine/Records.h"

#include "engine/Content.h"
#include "engine/Error.h"
#include "engine/Log.h"

void ReadRecords(std::string_view type, const std::function<void(Loading&, const Value&)>& read) {
    const std::string file = "records/" + std::string(type) + ".xml";
    Loading loading{"content/" + file, {}, {}};
    const Value root = ReadXml(loading, ReadContent(file));
    std::vector<std::string_view> names;
    for (const Value& value : root.parts) {
        if (std::ranges::find(names, value.name) != names.end()) loading.Problem(value, "a second " + value.name);
        names.push_back(value.name);
        read(loading, value);
    }
    for (const std::string& problem : loading.problems) {
        Log::Error(problem);
        Log::NoteException(problem);
    }
}

void ThrowNoRecord(std::string_view type, std::string_view name) {
    throw KeyNotFoundError("no " + std::string(type) + " " + std::string(name));
}
