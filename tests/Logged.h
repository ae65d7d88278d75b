#pragma once

#include <string>

std::string Logged();  // what the running test has logged since it last asked
