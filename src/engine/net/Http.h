#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/Event.h"

// Requests to web services. They run beside the game, all at once; each answer comes on the main thread exactly once,
// at the start of a frame, and not at all when its owner is gone.
namespace engine {

using HttpFields = std::vector<std::pair<std::string, std::string>>;  // in order; a name may come several times

struct HttpRequest {
    enum class Method : std::uint8_t { Get, Head, Post };

    Method method = Method::Get;
    std::string url;
    HttpFields headers;
    std::string body;            // of a POST
    double deadline = 0;         // real seconds for the whole exchange; 0: none
    bool ownConnection = false;  // a fresh connection, closed afterwards
    bool mayBeLedOn = true;      // to another address; not with a secret in its headers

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

    int status = 0;  // 0 when no answer came
    HttpFields headers;
    std::string body;   // also that of an answer with status >= 400
    std::string error;  // why this is no success; a status >= 400 counts as an error
    Trouble trouble = Trouble::None;
    double seconds = 0;

    bool Ok() const { return error.empty(); }
    std::string Text() const { return Ok() ? body : std::string(); }
    std::string_view Header(std::string_view name) const;  // names compare without case; empty when missing
};

namespace Http {

using Id = std::uint64_t;

Id Send(HttpRequest request, Callback<const HttpReply&> answer);
void Abort(Id request);  // no answer will come
// For threads other than the main one, and for tools.
HttpReply SendAndWait(const HttpRequest& request);

// Headless, game time runs much faster than the network and than work beside the game: with this, each frame first
// waits up to so many real seconds for the requests under way and for the Worker, so that neither takes any game time.
// 0, as in the window, never waits.
void SetFrameWait(double realSeconds);
int Pending();
void Close();  // ends what is under way, unanswered, and every connection

// Where one program of this machine speaks to another: no proxy may come between.
bool IsOnThisMachine(std::string_view url);

// For one part of an address: everything but letters, digits and "-_.~" is escaped.
std::string EscapePart(std::string_view text);
// For a whole address: what has a meaning in one (":/?#[]@!$&'()*+,;=") and escapes that are there stay.
std::string EscapeAddress(std::string_view text);
std::string Unescape(std::string_view text, bool plusIsBlank = false);
// "a=1&b=x+y", as forms are sent.
std::string EncodeForm(const HttpFields& fields);
HttpFields DecodeForm(std::string_view text);

}  // namespace Http
}  // namespace engine

using engine::HttpFields;
using engine::HttpReply;
using engine::HttpRequest;
namespace Http = engine::Http;
