#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/Event.h"

// The answer to a request of `Send` arrives at most once, on the main thread.
namespace engine {

using HttpFields = std::vector<std::pair<std::string, std::string>>;  // a name may occur several times

struct HttpRequest {
    enum class Method : std::uint8_t { Get, Head, Post };

    Method method = Method::Get;
    std::string url;
    HttpFields headers;
    std::string body;     // only for POST
    double deadline = 0;  // real seconds for the whole exchange; 0 means no limit
    bool ownConnection = false;
    // Switch this off if the headers hold a secret, because the server could redirect the request to anybody.
    bool followsRedirects = true;

    static HttpRequest Get(std::string url, double deadline = 0) {
        return {Method::Get, std::move(url), {}, {}, deadline};
    }
    static HttpRequest Head(std::string url, double deadline = 0) {
        return {Method::Head, std::move(url), {}, {}, deadline};
    }
    static HttpRequest PostForm(std::string url, const HttpFields& fields);
    static HttpRequest PostJson(std::string url, std::string json, double deadline = 0);
};

struct HttpReply {
    enum class Trouble : std::uint8_t { None, Connect, Timeout, Broken, Aborted };

    int status = 0;  // 0 if no answer came
    HttpFields headers;
    std::string body;   // filled for a status >= 400, too
    std::string error;  // empty after a success; a status >= 400 is an error
    Trouble trouble = Trouble::None;
    double seconds = 0;

    bool Ok() const { return error.empty(); }
    std::string Text() const { return Ok() ? body : std::string(); }
    std::string_view Header(std::string_view name) const;  // ignores upper and lower case; empty if missing
};

namespace Http {

using Id = std::uint64_t;

Id Send(HttpRequest request, Callback<const HttpReply&> answer);
void Abort(Id request);
HttpReply SendAndWait(const HttpRequest& request);

// Without a window, game time runs much faster than real time. To make up for it, each frame can wait at its end, up to
// `realSeconds` for requests and as long for the `Worker`. 0 never waits.
void SetFrameWait(double realSeconds);
int Pending();
void Close();

// True for the host "localhost" and for hosts that begin with "127.".
bool IsOnThisMachine(std::string_view url);

// For one part of an address: escapes everything but the letters A to Z, digits and "-_.~".
std::string EscapePart(std::string_view text);
// For a whole address: keeps characters with a meaning in addresses (":/?#[]@!$&'()*+,;=") and existing escapes.
std::string EscapeAddress(std::string_view text);
std::string Unescape(std::string_view text, bool plusIsBlank = false);
// Encodes fields as web forms do: "a=1&b=x+y".
std::string EncodeForm(const HttpFields& fields);
HttpFields DecodeForm(std::string_view text);

}  // namespace Http
}  // namespace engine

using engine::HttpFields;
using engine::HttpReply;
using engine::HttpRequest;
namespace Http = engine::Http;
