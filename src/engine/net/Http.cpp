/*
 * Sends HTTP requests through libcurl and brings the replies back to the main thread. `Send`
 * stores the callback under a new id and hands the request to one background thread, which drives
 * the transfers together and posts each finished reply to the main thread, where the callback is
 * looked up by id and called. A reply whose callback is gone is dropped, and aborting and closing
 * rely on this. The callbacks belong to the main thread, while orders and the count of posted
 * replies cross threads under two separate mutexes. `SendAndWait` goes past all this and blocks
 * its caller.
 */
#include "engine/net/Http.h"

#include <curl/curl.h>

#include <condition_variable>
#include <csignal>
#include <mutex>
#include <thread>
#include <unordered_map>

#include "engine/base/MainThread.h"
#include "engine/base/Text.h"
#include "engine/base/Worker.h"
#include "engine/net/TcpLines.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"

namespace engine {
namespace {

constexpr std::size_t LargestBody = 16u << 20;           // protects the memory from endless answers
constexpr long MostConnections = 16, MostToOneHost = 8;  // further requests wait in a queue

// libcurl keeps pointers to this object and to `request.body`, which it doesn't copy, so an
// exchange must stay at one address until its transfer has ended. Hence it can't be copied, and
// the courier's map holds it by `unique_ptr`.
struct Exchange {
    Http::Id id = 0;
    HttpRequest request;
    HttpReply reply;
    CURL* handle = nullptr;
    curl_slist* headers = nullptr;
    double start = 0;

    Exchange(Http::Id id, HttpRequest what) : id(id), request(std::move(what)), handle(curl_easy_init()) { Prepare(); }
    Exchange(const Exchange&) = delete;
    ~Exchange() {
        curl_slist_free_all(headers);
        curl_easy_cleanup(handle);
    }
    void Prepare();
    void Finish(CURLcode result);

    // The third argument is the number of bytes, as libcurl sets the second to 1. Returning less
    // than `size` makes libcurl break off the transfer, which `Finish` reports as `Broken`. A body
    // of exactly 16777216 bytes still passes.
    static std::size_t OnBody(char* data, std::size_t, std::size_t size, void* self) {
        std::string& body = static_cast<Exchange*>(self)->reply.body;
        if (body.size() + size > LargestBody) return 0;
        body.append(data, size);
        return size;
    }
    static std::size_t OnHeader(char* data, std::size_t, std::size_t size, void* self) {
        std::string_view line(data, size);
        HttpFields& headers = static_cast<Exchange*>(self)->reply.headers;
        if (line.starts_with("HTTP/")) headers.clear();  // drops the headers of an earlier answer, such as a redirect
        if (std::size_t colon = line.find(':'); colon != line.npos)
            headers.emplace_back(line.substr(0, colon), Trim(line.substr(colon + 1)));
        return size;
    }
};

void Exchange::Prepare() {
    start = Time::Wall();
    // `curl_easy_setopt` is variadic and converts nothing, so each value must already have the
    // type that libcurl reads. Hence `1L` instead of 1, and the casts.
    auto set = [this](auto option, auto value) { curl_easy_setopt(handle, option, value); };
    set(CURLOPT_URL, request.url.c_str());
    if (Http::IsOnThisMachine(request.url)) set(CURLOPT_PROXY, "");  // ignores a proxy set in the environment
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, long(request.followsRedirects));
    set(CURLOPT_MAXREDIRS, 5L);
    set(CURLOPT_ACCEPT_ENCODING, "");
    set(CURLOPT_TCP_NODELAY, 1L);
    set(CURLOPT_WRITEFUNCTION, &OnBody);
    set(CURLOPT_WRITEDATA, static_cast<void*>(this));
    set(CURLOPT_HEADERFUNCTION, &OnHeader);
    set(CURLOPT_HEADERDATA, static_cast<void*>(this));
    // libcurl takes 0 as "no limit", so a deadline of 0.0004 seconds, which is cut to 0 ms, has to
    // become 1 ms.
    if (request.deadline > 0) set(CURLOPT_TIMEOUT_MS, std::max(1L, long(request.deadline * 1000)));
    if (request.ownConnection) set(CURLOPT_FRESH_CONNECT, 1L), set(CURLOPT_FORBID_REUSE, 1L);
    if (request.method == HttpRequest::Method::Head) set(CURLOPT_NOBODY, 1L);
    if (request.method == HttpRequest::Method::Post) {
        set(CURLOPT_POST, 1L);
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
        set(CURLOPT_POSTFIELDS, request.body.c_str());
        // Otherwise libcurl would ask the server first whether it may send a large body.
        headers = curl_slist_append(headers, "Expect:");
    }
    for (auto& [name, value] : request.headers) {
        // libcurl sends a header with an empty value only if it is written as "Name;". It would
        // take "Name:" as an order to leave the header out.
        std::string line = name + (value.empty() ? ";" : ": " + value);
        // A line break would end the header early and begin another one. Such a header is skipped,
        // and the request goes out without it.
        if (line.find_first_of("\r\n") == line.npos) headers = curl_slist_append(headers, line.c_str());
    }
    set(CURLOPT_HTTPHEADER, headers);
}

// After a failed transfer the body is dropped, but status and headers stay, so a status of 200 can
// come with `Timeout`. A completed answer with status 404 keeps its body and has an `error`, while
// `trouble` stays `None`. `seconds` counts from `Prepare` and so includes the wait for a free
// connection.
void Exchange::Finish(CURLcode result) {
    long status = 0;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
    reply.status = int(status);
    reply.seconds = Time::Wall() - start;
    if (result != CURLE_OK) reply.body = {};
    using Trouble = HttpReply::Trouble;
    if (result == CURLE_OPERATION_TIMEDOUT) reply.trouble = Trouble::Timeout, reply.error = "timeout";
    else if (result == CURLE_COULDNT_CONNECT || result == CURLE_COULDNT_RESOLVE_HOST)
        reply.trouble = Trouble::Connect, reply.error = "failed to connect";
    else if (result != CURLE_OK) reply.trouble = Trouble::Broken, reply.error = curl_easy_strerror(result);
    else if (status >= 400) reply.error = "HTTP status " + std::to_string(status);
}

// Runs requests on a thread of its own, which never calls callbacks.
class Courier {
public:
    Courier() : multi_(curl_multi_init()) {
        curl_multi_setopt(multi_, CURLMOPT_MAX_TOTAL_CONNECTIONS, MostConnections);
        curl_multi_setopt(multi_, CURLMOPT_MAX_HOST_CONNECTIONS, MostToOneHost);
        thread_ = std::thread([this] { Run(); });
    }
    // The thread must be joined before the handles are touched, because a multi handle may not be
    // used by two threads at once. Unfinished requests end here without a reply.
    ~Courier() {
        {
            std::lock_guard lock(mutex_);
            ending_ = true;
        }
        curl_multi_wakeup(multi_);
        thread_.join();
        for (auto& [id, exchange] : running_) curl_multi_remove_handle(multi_, exchange->handle);
        running_.clear();
        curl_multi_cleanup(multi_);
    }
    void Add(Http::Id id, HttpRequest request) {
        Tell([&] { fresh_.emplace_back(id, std::move(request)); });
    }
    void Abort(Http::Id id) {
        Tell([&] { aborted_.push_back(id); });
    }

private:
    // The wakeup isn't lost if the thread is busy at the moment: libcurl remembers it, and the
    // next `curl_multi_poll` returns at once. So a new order doesn't have to wait for the poll's
    // full second.
    template <class F>
    void Tell(F change) {
        {
            std::lock_guard lock(mutex_);
            change();
        }
        curl_multi_wakeup(multi_);
    }
    void Run();
    bool TakeOrders();
    void Collect();

    CURLM* multi_;
    std::mutex mutex_;
    std::vector<std::pair<Http::Id, HttpRequest>> fresh_;
    std::vector<Http::Id> aborted_;
    bool ending_ = false;
    // While the courier's thread runs, only that thread uses these exchanges.
    std::unordered_map<Http::Id, std::unique_ptr<Exchange>> running_;
    std::thread thread_;
};

struct State {
    std::unordered_map<Http::Id, Callback<const HttpReply&>> waiting;  // used only by the main thread
    Http::Id next = 0;
    double frameWait = 0;
    bool stepAdded = false;
    std::unique_ptr<Courier> courier;

    // Guards `answered`, the number of answers that were posted but not delivered yet.
    std::mutex mutex;
    std::condition_variable changed;
    int answered = 0;
};
State& TheState() {
    static State* state = new State;
    return *state;
}

// Lowers the count even if the request was aborted, since `Post` raised it for that reply too. The
// callback leaves the map before it runs, so it can itself send, abort or close.
void Deliver(Http::Id id, const HttpReply& reply) {
    {
        std::lock_guard lock(TheState().mutex);
        --TheState().answered;
    }
    auto found = TheState().waiting.extract(id);
    if (found) found.mapped()(reply);
}

void Post(Http::Id id, HttpReply reply) {
    {
        // Counting and posting happen under one lock, so when `WaitInFrame` sees the new count,
        // the delivery is already queued.
        std::lock_guard lock(TheState().mutex);
        ++TheState().answered;
        MainThread::Post([id, reply = std::move(reply)] { Deliver(id, reply); });
    }
    TheState().changed.notify_all();
}

void Courier::Run() {
    while (TakeOrders()) {
        int running = 0;
        curl_multi_perform(multi_, &running);
        Collect();
        curl_multi_poll(multi_, nullptr, 0, 1000, nullptr);
    }
}

bool Courier::TakeOrders() {
    std::vector<std::pair<Http::Id, HttpRequest>> fresh;
    std::vector<Http::Id> aborted;
    {
        std::lock_guard lock(mutex_);
        if (ending_) return false;
        fresh.swap(fresh_), aborted.swap(aborted_);
    }
    // New requests come before the aborted ones: if one is sent and aborted between two rounds,
    // the abort finds it in `running_`. The other way round, it would find nothing and the
    // transfer would go on.
    for (auto& [id, request] : fresh) {
        auto exchange = std::make_unique<Exchange>(id, std::move(request));
        curl_easy_setopt(exchange->handle, CURLOPT_PRIVATE, static_cast<void*>(exchange.get()));
        curl_multi_add_handle(multi_, exchange->handle);
        running_[id] = std::move(exchange);
    }
    for (Http::Id id : aborted)
        if (auto found = running_.find(id); found != running_.end()) {
            curl_multi_remove_handle(multi_, found->second->handle);
            running_.erase(found);
        }
    return true;
}

void Courier::Collect() {
    int left = 0;
    while (CURLMsg* message = curl_multi_info_read(multi_, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        // The message is only valid until its handle is removed, so the result and the exchange
        // are fetched first.
        CURLcode result = message->data.result;
        Exchange* exchange = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &exchange);
        curl_multi_remove_handle(multi_, exchange->handle);
        exchange->Finish(result);
        Post(exchange->id, std::move(exchange->reply));
        running_.erase(exchange->id);
    }
}

void WaitInFrame() {
    State& state = TheState();
    if (state.frameWait <= 0) return;
    Worker::Wait(state.frameWait);
    TcpLines::WaitInFrame();
    if (state.waiting.empty()) return;
    std::unique_lock lock(state.mutex);
    auto limit = std::chrono::duration<double>(state.frameWait);
    // With three requests waiting and one reply posted, this sleeps until two more are posted or
    // the time is up. It delivers nothing itself.
    state.changed.wait_for(lock, limit, [&] { return state.answered >= int(state.waiting.size()); });
}

// A game that restarts within the process must get no answers to old requests.
void EndLife() {
    Http::Close();
    TheState().stepAdded = false;
}

// Prepares the sending of requests. Also ignores SIGPIPE, which writing to a closed connection raises, and which would
// end the program.
void Begin() {
    static const bool prepared =
        (std::signal(SIGPIPE, SIG_IGN), curl_global_init(CURL_GLOBAL_DEFAULT), OnReset(EndLife), true);
    (void)prepared;
    State& state = TheState();
    if (!state.courier) state.courier = std::make_unique<Courier>();
    if (!state.stepAdded) Loop::AddLast(WaitInFrame), state.stepAdded = true;
}

}  // namespace

Http::Id Http::Send(HttpRequest request, Callback<const HttpReply&> answer) {
    Begin();
    State& state = TheState();
    // Ids start at 1 and aren't reset by `Close`, so a late reply can't reach the callback of a
    // newer request.
    Id id = ++state.next;
    state.waiting[id] = std::move(answer);
    if (request.url.starts_with("http")) state.courier->Add(id, std::move(request));
    else Post(id, {.error = "no address"});
    return id;
}

void Http::Abort(Id request) {
    // Erasing the callback is what prevents the answer; the order to the courier just ends the
    // transfer. For an id that was already answered or aborted, nothing happens.
    if (TheState().waiting.erase(request) && TheState().courier) TheState().courier->Abort(request);
}

HttpReply Http::SendAndWait(const HttpRequest& request) {
    static const bool prepared = (curl_global_init(CURL_GLOBAL_DEFAULT), true);
    (void)prepared;
    Exchange exchange(0, request);
    exchange.Finish(curl_easy_perform(exchange.handle));
    return std::move(exchange.reply);
}

void Http::SetFrameWait(double realSeconds) { TheState().frameWait = realSeconds; }
void Http::Close() {
    // Ending the courier first means that no further reply can be posted. Those already posted
    // find no callback, and the next `Send` starts a new courier.
    TheState().courier.reset();
    TheState().waiting.clear();
}
int Http::Pending() { return int(TheState().waiting.size()); }

}  // namespace engine
