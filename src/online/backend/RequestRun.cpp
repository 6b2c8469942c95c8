#include "online/backend/RequestRun.h"

#include "core/GameClock.h"
#include "engine/base/Guid.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "online/backend/OBException.h"
#include "online/backend/OBManager.h"
#include "online/backend/PlayerKey.h"

namespace {

std::vector<std::shared_ptr<RequestRun>>& Running() {
    static auto* running = new std::vector<std::shared_ptr<RequestRun>>;
    static const bool resets = (engine::OnReset([] { running->clear(); }), true);
    (void)resets;
    return *running;
}

}  // namespace

RequestRun::RequestRun(Call call) : call_(std::move(call)), id_(call_.id.empty() ? engine::NewGuid() : call_.id) {}
RequestRun::~RequestRun() { ExpireMark(); }

void RequestRun::Begin(Call call) {
    std::shared_ptr<RequestRun> run(new RequestRun(std::move(call)));
    Running().push_back(run);
    if (!run->WaitsForEarlier()) run->StartAttempt();
}

// Two changes of one thing, side by side, could arrive in the wrong order: the older would stay.
bool RequestRun::WaitsForEarlier() const {
    if (call_.type == REQ_TYPE::HTTP_GET) return false;
    for (auto& run : Running()) {
        if (run.get() == this) break;
        if (run->call_.type == call_.type && run->call_.address == call_.address) return true;
    }
    return false;
}

void RequestRun::StartDueAttempts() {
    auto now = Running();
    for (auto& run : now) {
        if (run->ended_ || Time::Wall() - run->lastStart_ < run->call_.patience || run->WaitsForEarlier()) continue;
        if (run->call_.attemptsLeft > 0) {
            run->StartAttempt();
            continue;
        }
        run->End();
        run->call_.failed(run->Broken(OBException::ServerError, "Server error: " + run->lastError_));
    }
}

void RequestRun::StartAttempt() {
    HttpRequest request;
    if (call_.type == REQ_TYPE::HTTP_GET) {
        request = HttpRequest::Get(call_.address + "?" + call_.body);
    } else {
        request.method = HttpRequest::Method::Post;
        request.url = call_.address;
        request.body = call_.body;
        request.headers = {{"Content-Type", call_.isJson ? "application/json" : "application/x-www-form-urlencoded"}};
    }
    request.headers.emplace_back("Accept", "application/json");
    request.headers.emplace_back("X-Request-Id", id_);
    if (call_.address.starts_with(OBManager::BaseURL())) request.headers.emplace_back("X-Player-Key", PlayerKey::Get());
    BaseRequest::RequestSize += double(request.url.size() + request.body.size()) / 1024;
    // Never the address: it holds the key.
    Log::Debug("Online", "{} {}", call_.type == REQ_TYPE::HTTP_GET ? "GET" : "POST", call_.path);
    --call_.attemptsLeft;
    ++open_;
    lastStart_ = Time::Wall();
    attempts_.push_back(Http::Send(std::move(request), {this, [this](const HttpReply& reply) { OnReply(reply); }}));
}

void RequestRun::OnReply(const HttpReply& reply) {
    auto self = shared_from_this();
    --open_;
    BaseRequest::ResponseSize += double(reply.body.size()) / 1024;
    Log::Debug("Online", "{} answered {} ({:.1f} KB sent, {:.1f} KB received in all)", call_.path, reply.status,
               BaseRequest::RequestSize, BaseRequest::ResponseSize);
    Result<Json> answer = reply.Ok() ? Json::Parse(reply.body) : Fail("{}", reply.error);
    if (answer) answer->CutLists();
    bool readable = answer && answer->Has("status");
    lastError_ = reply.error;
    if (!readable && open_ > 0) return;  // another attempt may still be answered
    if (!readable && call_.attemptsLeft > 0) return StartAttempt();
    End();
    if (reply.Ok()) return ReadReply(readable ? *answer : Json());
    OBException error = Broken(OBException::ServerError, "Server error: " + reply.error);
    std::string status = reply.status ? std::to_string(reply.status) : "TIME OUT";
    std::string date = reply.status ? std::string(reply.Header("Date")) : std::to_string(GameClock::Seconds());
    error.extra_data = std::make_shared<Json>(Json::Object({{"STATUS", status}, {"DATE", date}}));
    call_.failed(error);
}

void RequestRun::End() {
    ended_ = true;
    for (Http::Id attempt : attempts_) Http::Abort(attempt);
    std::erase_if(Running(), [this](auto& run) { return run.get() == this; });
}

OBException RequestRun::Broken(int code, const std::string& why) const {
    return {.err_code = code, .err_str = "E_SERVER_ERROR", .err_msg = why, .path = call_.path};
}

void RequestRun::ReadReply(const Json& reply) {
    std::string status = ToLower(reply["status"].Text());
    if (status == "ok") return call_.answered(reply);
    if (!reply) return call_.failed(Broken(OBException::Unreadable, "Invalid JSON in output"));
    const Json& error = reply["error"];
    OBException refusal{error["code"].Int(), error["code_str"].Text(), error["message"].Text()};
    if (error["extra_data"]) refusal.extra_data = std::make_shared<Json>(error["extra_data"]);
    refusal.path = call_.path, refusal.isMaintenance = status == "maintenance";
    call_.failed(refusal);
}
