#include "localservice/LocalService.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <set>
#include <thread>
#include <unordered_map>

#include "config/GameVariableAPI.h"
#include "engine/base/Crypto.h"
#include "engine/base/Dates.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Loop.h"
#include "localservice/ChatServer.h"
#include "localservice/ClanLife.h"
#include "localservice/ClanTreasury.h"
#include "localservice/ClockAhead.h"
#include "localservice/HttpDoor.h"
#include "localservice/ServiceRoutes.h"
#include "localservice/Whereabouts.h"
#include "online/backend/OBException.h"
#include "platform/util/CryptoUtil.h"

using localservice::Call;
using localservice::Refusal;
using localservice::Route;

namespace {

constexpr std::size_t LargestBody = 8u << 20, MostFields = 5000;
// The service keeps this many of its last answers to each game, and this many bytes of them.
constexpr std::size_t KnownRequests = 2000, KnownBytes = 8u << 20;
constexpr std::size_t KnownBytesOfAll = 64u << 20;  // of the answers to all games

// The parts of the path that match a "*" in the pattern. Null if the path doesn't match.
std::optional<std::vector<std::string>> Match(std::string_view pattern, const std::vector<std::string>& path) {
    std::vector<std::string> wanted = Split(pattern, '/'), taken;
    if (wanted.size() != path.size()) return std::nullopt;
    for (std::size_t i = 0; i < path.size(); ++i) {
        if (wanted[i] == "*") taken.push_back(path[i]);
        else if (wanted[i] != path[i]) return std::nullopt;
    }
    return taken;
}

// Other players' games load much of what a call sends. Only saves and the data of alliances, which have limits of their
// own, may be large.
bool IsTooLarge(const std::vector<std::string>& path, const Call& call) {
    constexpr std::size_t Largest = 256u << 10;
    std::size_t size = call.body.size();
    for (auto& [name, value] : call.fields) size += name.size() + value.size();
    return size > Largest && path[0] != "storage";
}

Json Failed(const Refusal& refusal) {
    Json error = Json::Object({{"code", refusal.code}, {"code_str", refusal.word}, {"message", refusal.message}});
    if (refusal.extra) error.Set("extra_data", refusal.extra);
    return Json::Object({{"status", "error"}, {"error", error}});
}

}  // namespace

// Lets each game have only one request at a time that is answered or next in line. So a game that sends a flood of
// requests delays others by one request, not by all of them. Games without an account or with a new one share one
// place, because a cheat can invent any number of them. There, each connection gets its turn in the order of arrival.
class Turns {
public:
    class Turn {
    public:
        // `mark` is the hash of the game's key.
        Turn(Turns& turns, const std::string& mark) : turns_(turns) {
            constexpr std::size_t MostWaiting = 20;
            std::unique_lock lock(turns_.mutex_);
            if (turns_.players_.contains(mark)) mark_ = mark;
            std::deque<const Turn*>& waiting = turns_.waiting_[mark_];
            if (!mark_.empty() && waiting.size() >= MostWaiting) return;
            waiting.push_back(this);
            turns_.hasEnded_.wait(lock, [&] { return waiting.front() == this; });
            isTaken_ = true;
        }
        ~Turn() {
            if (!isTaken_) return;
            {
                std::lock_guard lock(turns_.mutex_);
                auto own = turns_.waiting_.find(mark_);
                own->second.pop_front();
                if (own->second.empty()) turns_.waiting_.erase(own);
            }
            turns_.hasEnded_.notify_all();
        }
        Turn(const Turn&) = delete;
        bool IsTaken() const { return isTaken_; }  // false if too many requests of the same game wait

    private:
        Turns& turns_;
        std::string mark_;  // empty: the place that new games share
        bool isTaken_ = false;
    };
    bool Knows(const std::string& mark) {
        std::lock_guard lock(mutex_);
        return players_.contains(mark);
    }
    // Notes a game, by the hash of its key, whose player has an account that isn't new.
    void Know(const std::string& mark) {
        std::lock_guard lock(mutex_);
        players_.insert(mark);
    }

private:
    std::mutex mutex_;
    std::condition_variable hasEnded_;
    std::set<std::string> players_;                           // marks of games that don't share a place
    std::map<std::string, std::deque<const Turn*>> waiting_;  // requests of each game; the first one is answered
};

struct LocalService::Server {
    explicit Server(Options given) : options(std::move(given)), state(options.file) {
        std::lock_guard lock(mutex);  // the chat server's thread is running already
        state.isShared = options.isShared;
        state.gameId = options.gameId, state.gameName = options.gameName;
        if (options.clock) state.now = options.clock;
        state.inviteToChat = [this](auto& number, auto& rooms) { return chat.Invite(number, rooms); };
        state.openPage = [this](const localservice::Page& page) {
            constexpr std::size_t MostPages = 10'000;
            auto isSame = [&](auto& known) {
                return known.second.name == page.name && known.second.player == page.player;
            };
            auto known = std::ranges::find_if(pages, isSame);
            if (known == pages.end()) {
                if (pages.size() >= MostPages) pages.erase(pages.begin());  // any one, because the names are random
                known = pages.emplace(Crypto::Hex(Crypto::RandomBytes(16)), page).first;
            }
            return fmt::format("http://{}{}{}", host, PagesBelow, known->first);
        };
        state.offered = options.offered;
        state.events = localservice::EventPlans(options.offered);
        shippedVariables = GameVariableAPI::ShippedReply();
        std::string changed = options.offered.empty() ? "" : Files::Read(options.offered + "/prices.json").Or({});
        if (Json::Parse(changed)) prices = changed;
        localservice::SeedItems(state);
        localservice::SeedAccounts(state);
        localservice::SeedClans(state);
        RememberLast();
        for (const std::string& number : state.Accounts())
            if (!localservice::IsNew(state, number))
                for (const std::string& mark : state.Record(number).keys.value_or(std::vector<std::string>()))
                    turns.Know(mark);
        state.store.CommitOrPostpone();
    }

    void Listen();
    bool IsOurs(const httplib::Request& request) const;
    bool IsPage(const httplib::Request& request) const;
    void ShowPage(const httplib::Request& request, const std::string& body, httplib::Response& reply);
    void Answer(const httplib::Request& request, const std::string& body, httplib::Response& reply);
    localservice::HashedPassword HashPassword(const Call& call);
    std::string Backend(const httplib::Request& request, std::vector<std::string> path, Call call);
    Result<std::string> FileToFetch(const std::string& name);
    Json Run(const Route& route, const Call& call);
    void Remember(const std::string& mark, const std::string& id, std::size_t number, const std::string& answer);
    void RememberLast();
    std::size_t Keep(const std::string& id, const std::string& answer);
    void ForgetAnswers(std::size_t most);

    Options options;
    bool isDamageTold = false;
    localservice::State state;
    Json shippedVariables;
    std::string prices = R"({"error": true})";  // on an error, the client keeps the prices that the game ships with
    // Each path must begin with this key, except those of web pages.
    const std::string key = "/" + Crypto::Hex(Crypto::RandomBytes(16));
    // Beginning of the paths that a browser may open; it never gets the key.
    static constexpr std::string_view PagesBelow = "/page/";
    std::map<std::string, localservice::Page, std::less<>> pages;
    std::string host, address;
    Turns turns;
    std::atomic<std::size_t> bytesOfNew = 0;  // size of the requests that games with new accounts are sending
    struct Body;
    std::mutex mutex;  // held by each request and by the chat server, so that only one at a time uses `state`
    // Answers to requests that changed something, by request id: a repeated request gets the same answer.
    std::unordered_map<std::string, std::string> answers;
    // The request ids of one game. Each game has its own list, so that a busy one can't push out another's requests.
    struct Asker {
        struct Request {
            std::string id;
            std::size_t number;  // number of the answer in the service's file
        };
        std::deque<Request> last;
        std::size_t bytes = 0;  // size of the answers to `last`
        std::size_t kept = 0;   // answers saved so far, also before this start of the service
    };
    std::map<std::string, Asker> askers;
    std::size_t bytesOfAll = 0;  // size of all `answers`
    localservice::ChatServer chat{state, mutex};
    HttpDoor http;
    std::thread thread;
};

// The body of a request. New games together may send only so much at a time, and nobody may take long. Else a cheat
// could fill the memory with requests that never end.
struct LocalService::Server::Body {
    Body(Server& server, const httplib::Request& request, const httplib::ContentReader& read)
        : server_(server),
          isNew_(!server.turns.Knows(localservice::State::MarkOf(request.get_header_value("X-Player-Key")))) {
        using std::chrono::steady_clock;
        constexpr std::chrono::seconds Longest(30);
        constexpr std::size_t MostOfNew = 64u << 20;
        const auto begin = steady_clock::now();
        isWhole = read([&](const char* data, std::size_t size) {
            if (isNew_) counted_ += size, server_.bytesOfNew += size;
            if (isNew_ && server_.bytesOfNew > MostOfNew) return false;
            return steady_clock::now() - begin < Longest && text.append(data, size).size() <= LargestBody;
        });
    }
    ~Body() { server_.bytesOfNew -= counted_; }
    Body(const Body&) = delete;
    std::string text;
    bool isWhole = false;

private:
    Server& server_;
    const bool isNew_;
    std::size_t counted_ = 0;
};

void LocalService::Server::Listen() {
    http.set_tcp_nodelay(true);
    http.set_payload_max_length(LargestBody);
    http.set_pre_routing_handler([this](const httplib::Request& request, httplib::Response& reply) {
        // The library would read the whole body of other methods, unpack packed bodies, and repeat an answer for each
        // of many ranges. Games send none of these, and each could fill the memory.
        const std::string& method = request.method;
        const bool isUsual = (method == "GET" || method == "HEAD" || method == "POST") &&
                             !request.has_header("Range") && !request.has_header("Content-Encoding");
        if (isUsual && IsOurs(request)) http.LetIn();
        if (isUsual && (IsOurs(request) || IsPage(request))) return httplib::Server::HandlerResponse::Unhandled;
        reply.status = isUsual ? 403 : 400;  // refused before the request's body is read
        return httplib::Server::HandlerResponse::Handled;
    });
    http.Get(".*", [this](const httplib::Request& request, httplib::Response& reply) { Answer(request, "", reply); });
    http.Post(".*",
              [this](const httplib::Request& request, httplib::Response& reply, const httplib::ContentReader& read) {
                  const Body body(*this, request, read);
                  if (body.isWhole) Answer(request, body.text, reply);
                  else reply.status = 413;
              });
    int port = options.port ? options.port : http.bind_to_any_port("127.0.0.1");
    if (port <= 0 || (options.port && !http.bind_to_port("127.0.0.1", port)))
        throw std::runtime_error("the local service can't listen on port " + std::to_string(port));
    host = "127.0.0.1:" + std::to_string(port);
    address = "http://" + host + key;
    thread = std::thread([this] { http.Serve(); });
    while (!http.is_running()) std::this_thread::yield();
}

// Puts the player's location into the headers, as services on the internet do that tell a visitor's country.
static void TellPlace(httplib::Response& reply) {
    auto here = localservice::FindWhereabouts();
    if (!here) return;
    reply.set_header("country_name", here->country), reply.set_header("country_code", here->countryCode);
    reply.set_header("latitude", NumberText(here->latitude)),
        reply.set_header("longitude", NumberText(here->longitude));
}

// True if a request has the service's key and doesn't come from a web page, as far as its `Origin` and `Host` headers
// show that.
bool LocalService::Server::IsOurs(const httplib::Request& request) const {
    return request.target.starts_with(key + "/") && request.get_header_value("Host") == host &&
           !request.has_header("Origin");
}

bool LocalService::Server::IsPage(const httplib::Request& request) const {
    std::string origin = request.get_header_value("Origin");
    return request.target.starts_with(PagesBelow) && request.get_header_value("Host") == host &&
           (origin.empty() || origin == "http://" + host);
}

void LocalService::Server::ShowPage(const httplib::Request& request, const std::string& body,
                                    httplib::Response& reply) {
    std::lock_guard lock(mutex);
    auto page = pages.find(std::string_view(request.target).substr(PagesBelow.size()));
    reply.status = page == pages.end() ? 404 : 200;
    Call sent{{}, Http::DecodeForm(body), {}, {}};
    if (reply.status == 200)
        reply.set_content(localservice::WritePage(state, page->second, sent), "text/html; charset=utf-8");
}

void LocalService::Server::Answer(const httplib::Request& request, const std::string& body, httplib::Response& reply) {
    if (IsPage(request)) return ShowPage(request, body, reply);
    const Turns::Turn turn(turns, localservice::State::MarkOf(request.get_header_value("X-Player-Key")));
    if (!turn.IsTaken()) return void(reply.status = 503);
    std::string_view target = std::string_view(request.target).substr(key.size());
    std::size_t query = std::min(target.find('?'), target.size());
    std::vector<std::string> path;
    for (const std::string& part : Split(target.substr(1, query - 1), '/')) path.push_back(Http::Unescape(part));
    Call call{{}, {}, {}, address};
    bool isForm = request.get_header_value("Content-Type").starts_with("application/x-www-form-urlencoded");
    const std::string_view form = isForm ? std::string_view(body) : target.substr(std::min(query + 1, target.size()));
    if (std::size_t(std::ranges::count(form, '&')) >= MostFields)
        return reply.set_content(Failed({-40, "E_BAD_FIELD", "too many fields"}).Print(), "application/json");
    call.fields = Http::DecodeForm(form);
    if (!isForm) call.body = body;
    localservice::HashedPassword password = HashPassword(call);

    std::lock_guard lock(mutex);
    state.password = std::move(password);
    // Stops the service's clock during the request, so that all its changes have the same time.
    localservice::Moment now(state, state.now());
    reply.set_header("Date", DateTime::FromUnixSeconds(state.now()).Text("ddd, dd MMM yyyy HH:mm:ss 'GMT'"));
    if (path == std::vector<std::string>{"generate_204"} || path.back() == "date.txt") return;
    if (path.back() == "currentTimeGMT.php") return reply.set_content(NumberText(state.now()), "text/plain");
    if (path[0] == "country") return TellPlace(reply);
    if (path[0] == "files") {
        path.erase(path.begin());
        Result<std::string> file = FileToFetch(Join(path, "/"));
        reply.status = file ? 200 : 404;
        return reply.set_content(file.Or({}), "application/octet-stream");
    }
    if (path[0] == "pricing" && path.back() == "getItemData2.0")
        return reply.set_content(CryptoUtil::EncryptBytes(CryptoUtil::CompressToBytes(prices)),
                                 "application/octet-stream");
    std::string answer;
    if (path[0] == "gameVariables")
        answer = localservice::Variables(shippedVariables, options.offered, localservice::SeasonPasses(state)).Print();
    if (path[0] == "news") answer = localservice::News(options.offered, call.body);
    if (path[0] == "inbox") answer = localservice::InboxOfAll(options.offered, state.now());
    if (path[0] == "v1" || path[0] == "qvgamesapi" || path[0] == "ticker" || path[0] == "leaderboard")
        answer = Backend(request, std::move(path), std::move(call));
    if (answer.empty()) reply.status = 404;
    else reply.set_content(answer, "application/json; charset=utf-8");
}

// Hashes the password before the service is locked for the call, because others would have to wait for it.
localservice::HashedPassword LocalService::Server::HashPassword(const Call& call) {
    const std::string* password = call.Find("password");
    if (!password) return {};
    std::string salt;
    {
        std::lock_guard lock(mutex);
        salt = localservice::SaltFor(state, call.Field("name"));
    }
    return {salt, localservice::PasswordHash(*password, salt)};
}

Result<std::string> LocalService::Server::FileToFetch(const std::string& name) {
    Result<std::string> path = engine::Fail("nothing is offered");
    if (!options.offered.empty()) path = Files::Below(options.offered, name);
    if (path && Files::Exists(*path)) return Files::Read(*path);
    localservice::MadeFile made = localservice::SeasonPasses(state);
    if (name == made.name) return made.content;
    return engine::Fail("there is no {}", name);
}

std::string LocalService::Server::Backend(const httplib::Request& request, std::vector<std::string> path, Call call) {
    using namespace localservice;
    std::string id = request.get_header_value("X-Request-Id");
    if (path[0] == "v1") {
        if (path.size() < 4 || path[2] != options.appId || call.Field("secret_key") != options.secretKey)
            return Failed({-1, "E_ACCESS", "unknown app or wrong key"}).Print();
        path.erase(path.begin(), path.begin() + 3);
        std::erase_if(call.fields, [](auto& field) { return field.first == "secret_key"; });
    }
    if (state.isShared && (IsTooLarge(path, call) || id.size() > LongestName))
        return Failed({-40, "E_BAD_FIELD", "too much data"}).Print();
    if (auto known = answers.find(id); !id.empty() && known != answers.end()) return known->second;
    constexpr std::int64_t LongestPage = 200;  // entries of a list in one answer, whatever the game asks for
    for (auto& [name, value] : call.fields)
        if (name == "limit") value = std::to_string(std::clamp<std::int64_t>(ParseLong(value, 20), 0, LongestPage));
    state.key = request.get_header_value("X-Player-Key"), state.isRegular = false;
    ForgetTimeAhead(state);
    const Route* route = nullptr;
    for (auto* routes : {&ProfileRoutes(), &DataRoutes(), &ItemRoutes(), &MatchRoutes(), &LeagueRoutes(), &CoopRoutes(),
                         &BoardRoutes(), &FriendRoutes(), &ActivityRoutes(), &ClanRoutes(), &ClanDataRoutes(),
                         &ClanTreasuryRoutes(), &ClanStoreRoutes(), &ClanGiftRoutes(), &SmallRoutes(), &WarRoutes(),
                         &FameRoutes(), &SandboxRoutes(), &PageRoutes()})
        for (const Route& candidate : *routes)
            if (auto parts = candidate.method == request.method ? Match(candidate.path, path) : std::nullopt;
                parts && !route)
                route = &candidate, call.parts = std::move(*parts);
    std::string answer = (route ? Run(*route, call) : Failed({-2, "E_NO_SERVICE", "no such service"})).Print();
    if (state.isRegular) turns.Know(state.Mark());
    bool repeatable = !id.empty() && state.store.HasChanges();
    const std::size_t number = repeatable ? Keep(id, answer) : 0;
    try {
        // While the disk is full, a GET call must still work, so its changes may be written later.
        request.method == "GET" ? state.store.CommitOrPostpone() : state.store.Commit();
    } catch (const std::exception& error) {
        return Failed({OBException::Full, "E_FULL", error.what()}).Print();
    }
    if (repeatable) Remember(state.Mark(), id, number, answer);
    return answer;
}

Json LocalService::Server::Run(const Route& route, const Call& call) {
    try {
        Json members = route.handler(state, call), answer = Json::Object({{"status", "ok"}});
        if (members.IsList()) return members;
        for (auto& [name, value] : members.ChangeMembers()) answer.Set(name, std::move(value));
        return answer;
    } catch (const Refusal& refusal) {
        state.store.Discard();
        return Failed(refusal);
    } catch (const std::exception& error) {
        state.store.Discard();
        Log::Warn("LocalService", "{}: {}", route.path, error.what());
        return Failed({-3, "E_FAILED", error.what()});
    }
}

static std::string KeyOfAnswer(const std::string& mark, std::size_t number) {
    return fmt::format("request/{}/{}", mark, number % KnownRequests);
}

void LocalService::Server::Remember(const std::string& mark, const std::string& id, std::size_t number,
                                    const std::string& answer) {
    if (!answers.emplace(id, answer).second) return;
    Asker& asker = askers[mark];
    asker.last.push_back({id, number}), asker.bytes += answer.size(), bytesOfAll += answer.size();
    while (asker.last.front().number + KnownRequests <= number || (asker.bytes > KnownBytes && asker.last.size() > 1)) {
        auto oldest = answers.find(asker.last.front().id);
        asker.bytes -= oldest->second.size(), bytesOfAll -= oldest->second.size();
        answers.erase(oldest), asker.last.pop_front();
    }
}

// Forgets old answers until all together have at most this many bytes. The game with the most loses its oldest ones,
// because a cheat can invent any number of games.
void LocalService::Server::ForgetAnswers(std::size_t most) {
    while (bytesOfAll > most) {
        auto greediest = std::ranges::max_element(askers, {}, [](auto& one) { return one.second.bytes; });
        auto& [mark, asker] = *greediest;
        auto oldest = answers.find(asker.last.front().id);
        state.store.Remove(KeyOfAnswer(mark, asker.last.front().number));
        asker.bytes -= oldest->second.size(), bytesOfAll -= oldest->second.size();
        answers.erase(oldest), asker.last.pop_front();
    }
}

// Saves an answer and returns its number. Removes the oldest answers from the file if they are too large together.
std::size_t LocalService::Server::Keep(const std::string& id, const std::string& answer) {
    ForgetAnswers(KnownBytesOfAll - std::min(KnownBytesOfAll, answer.size()));
    Asker& asker = askers[state.Mark()];
    std::size_t bytes = asker.bytes + answer.size();
    for (auto old = asker.last.begin(); old != asker.last.end() && bytes > KnownBytes; ++old) {
        bytes -= answers.at(old->id).size();
        state.store.Remove(KeyOfAnswer(state.Mark(), old->number));
    }
    state.store.Put(KeyOfAnswer(state.Mark(), asker.kept), Json::List({id, answer, std::int64_t(asker.kept)}));
    return asker.kept++;
}
// Loads the saved answers in their original order, because the oldest is forgotten first.
void LocalService::Server::RememberLast() {
    std::multimap<std::int64_t, std::pair<std::string, Json>> last;
    for (auto& [key, answer] : state.store.Below("request/")) {
        std::vector<std::string> names = Split(key, '/');  // "request", the hash of the game's key, a number
        last.emplace((*answer)[2].Long(), std::pair(names.size() > 2 ? names[1] : "", *answer));
        if (names.size() < 3) state.store.Remove(key);  // an older version didn't save whose request it was
    }
    for (auto& [number, one] : last) {
        Remember(one.first, one.second[0].Text(), std::size_t(number), one.second[1].Text());
        askers[one.first].kept = std::size_t(number) + 1;
    }
    ForgetAnswers(KnownBytesOfAll);
}

LocalService::LocalService(Options options) : server_(std::make_unique<Server>(std::move(options))) {
    server_->Listen();
    address_ = server_->address;
}
LocalService::~LocalService() {
    server_->http.stop();
    if (server_->thread.joinable()) server_->thread.join();
}

std::string LocalService::TakeDamaged() {
    return std::exchange(server_->isDamageTold, true) ? "" : server_->state.store.Damaged();
}

LocalService& LocalService::Shared(const Options& options) {
    static std::unique_ptr<LocalService> service;
    static const bool ends = (engine::OnReset([] {
                                  Http::Close();  // else the service would wait for its idle connections
                                  service.reset();
                              }),
                              true);
    (void)ends;
    if (!service) service = std::make_unique<LocalService>(options);
    return *service;
}
