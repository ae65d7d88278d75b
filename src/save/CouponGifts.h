#pragma once

#include <string>
#include <vector>

struct Prize;

// What a code can be worth. Whoever hands codes out gives each a type, such as "gold&c" or "event&a1". One that belongs to the
// first who claims it has a kind and a letter for the amount; one for everybody counts once for each profile.
bool IsNormalCoupon(std::string_view type);
bool IsEventCoupon(std::string_view type);

// Some are worth tokens of the feast that is on. Empty: there is none, or the type needs none.
bool WinsEventTokens(std::string_view type);
std::string CurrentEventToken();

// Adds all of it, also to what the last camp fire keeps, and answers with what he got.
std::vector<Prize> GiveCoupon(std::string_view type, std::string_view eventToken);
