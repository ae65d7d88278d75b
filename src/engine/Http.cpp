#include "engine/Http.h"

#include <curl/curl.h>
#include <openssl/crypto.h>

namespace {

constexpr std::size_t largestBody = 16 << 20;

// A request can still be on its way when the process ends: the library must not clean up before its thread has ended.
[[maybe_unused]] const int lastsToTheEnd = OPENSSL_init_crypto(OPENSSL_INIT_NO_ATEXIT, nullptr);

std::size_t ReadBody(char* data, std::size_t, std::size_t size, HttpAnswer* answer) {
    if (answer->body.size() + size > largestBody) return 0;
    answer->body.append(data, size);
    return size;
}

std::size_t ReadHeader(char* data, std::size_t, std::size_t size, HttpAnswer* answer) {
    std::string_view line(data, size);
    std::size_t colon = line.find(':');
    if (colon == line.npos) return size;
    std::string name(line.substr(0, colon));
    for (char& c : name) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    line.remove_prefix(std::min(line.size(), line.find_first_not_of(" \t", colon + 1)));
    answer->headers[name] = line.substr(0, line.find_last_not_of(" \t\r\n") + 1);
    return size;
}

int GiveUp(const CancellationToken* token, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
    return token->IsCancelled() || Tasks::IsQuitting();
}

HttpAnswer Perform(const HttpRequest& request, const CancellationToken& token) {
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> handle(ready ? nullptr : curl_easy_init(), &curl_easy_cleanup);
    if (!handle) throw Error("no network library");
    HttpAnswer answer;
    char problem[CURL_ERROR_SIZE] = "";
    auto set = [&](CURLoption option, auto value) { curl_easy_setopt(handle.get(), option, value); };
    set(CURLOPT_URL, request.address.c_str());
    set(CURLOPT_PROTOCOLS_STR, "https");
    set(CURLOPT_NOBODY, long{request.method == HttpRequest::Method::Head});
    set(CURLOPT_TIMEOUT, long{request.timeout});
    set(CURLOPT_WRITEFUNCTION, &ReadBody);
    set(CURLOPT_WRITEDATA, &answer);
    set(CURLOPT_HEADERFUNCTION, &ReadHeader);
    set(CURLOPT_HEADERDATA, &answer);
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFOFUNCTION, &GiveUp);
    set(CURLOPT_XFERINFODATA, &token);
    set(CURLOPT_ERRORBUFFER, problem);
    set(CURLOPT_NOSIGNAL, 1L);    // as other threads run
    set(CURLOPT_QUICK_EXIT, 1L);  // quitting does not wait for a name server
    CURLcode result = curl_easy_perform(handle.get());
    if (token.IsCancelled()) throw CancelledError();
    const std::string what = request.address + ": " + (*problem ? problem : curl_easy_strerror(result));
    if (result == CURLE_COULDNT_RESOLVE_HOST || result == CURLE_COULDNT_CONNECT || result == CURLE_OPERATION_TIMEDOUT) throw OfflineError(what);
    if (result != CURLE_OK) throw Error(what);
    long status = 0;
    curl_easy_getinfo(handle.get(), CURLINFO_RESPONSE_CODE, &status);
    answer.status = static_cast<int>(status);
    return answer;
}

}  // namespace

Task<HttpAnswer> Http::Send(HttpRequest request, CancellationToken token) {
    return Tasks::Run([request = std::move(request), token] { return Perform(request, token); });
}
