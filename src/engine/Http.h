#pragma once

#include <map>
#include <string>

#include "engine/Cancellation.h"
#include "engine/Task.h"

struct HttpRequest {
    enum class Method { Get, Head };
    std::string address;  // https alone, and only from a host whose certificate is good
    Method method = Method::Get;
    int timeout = 10;  // s
};

struct HttpAnswer {
    int status = 0;
    std::map<std::string, std::string> headers;  // their names in small letters
    std::string body;
};

struct OfflineError : Error { using Error::Error; };  // nobody could be reached

class Http {
public:
    // Fails when there is no answer; any status is one.
    static Task<HttpAnswer> Send(HttpRequest request, CancellationToken token = {});
};
