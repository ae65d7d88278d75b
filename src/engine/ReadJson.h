#pragma once

#include <nlohmann/json.hpp>

// JSON that others may have written. What is nested deeper than anybody needs is left out: it can be read, but writing it again
// takes a call for each level, and would end the game.
//
//     const json record = ReadJson(node);                       // throws if it is damaged
//     const json stored = ReadJson(text, OnDamage::Discard);    // then it is neither object nor anything else
enum class OnDamage { Throw, Discard };

template <class Json>
void LeaveOutBelow(int levels, Json& node) {
    if (!node.is_structured()) return;
    if (levels == 0) node = nullptr;
    else for (Json& part : node) LeaveOutBelow(levels - 1, part);
}

template <class Json = nlohmann::json>
Json ReadJson(std::string_view text, OnDamage onDamage = OnDamage::Throw) {
    constexpr int deepest = 100;
    Json whole = Json::parse(text, nullptr, onDamage == OnDamage::Throw);  // the parser's own filter takes minutes for a long list
    LeaveOutBelow(deepest, whole);
    return whole;
}
