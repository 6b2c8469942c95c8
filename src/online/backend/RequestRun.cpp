#include "online/backend/RequestRun.h"

#include "core/GameClock.h"
#include "core/PerRun.h"
#include "engine/base/Dates.h"
#include "engine/base/Guid.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "online/backend/OBException.h"
#include "online/backend/OBManager.h"
#include "platform/manager/PlayerKey.h"
#include "platform/manager/ProjectManager.h"

namespace {

std::vector<std::shared_ptr<RequestRun>>& Running() {
    static auto* running = new PerRun<std::vector<std::shared_ptr<RequestRun>>>;
    return *running;
}

double Kilobytes(std::size_t bytes, const HttpFields& headers) {
    for (auto& [name, value] : headers) bytes += name.size() + value.size() + 4;
    return double(bytes) / 1024;
}

}  // namespace

RequestRun::RequestRun(BaseRequest call, BaseRequest::Answered answered, BaseRequest::Unanswered failed)
    : call_(std::move(call)), answered_(std::move(answered)), failed_(std::move(failed)) {
    const OBManager& manager = *OBManager::instance;
    if (call_.address.empty()) {
        call_.address = OBManager::BaseURL() + "/" + manager.app_id + "/" + call_.path;
        call_.fields.emplace(call_.fields.begin(), "secret_key", manager.secret_key);
    }
    if (call_.id.empty()) call_.id = engine::NewGuid();
    auto orElse = [](int& own, int standard) { own = std::max(own > 0 ? own : standard, 1); };
    orElse(call_.retry_count, manager.connectionSettings.retryCount);
    orElse(call_.connect_timeout, manager.connectionSettings.connectTimeout);
}
RequestRun::~RequestRun() { ExpireMark(); }

void RequestRun::Begin(BaseRequest call, BaseRequest::Answered answered, BaseRequest::Unanswered failed) {
    std::shared_ptr<RequestRun> run(new RequestRun(std::move(call), std::move(answered), std::move(failed)));
    Running().push_back(run);
    if (!run->WaitsForEarlier()) run->StartAttempt();
}

// POST requests to the same address are sent one after the other, because two changes of one value could arrive in the
// wrong order.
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
        if (run->ended_ || Time::Wall() - run->lastStart_ < run->call_.connect_timeout || run->WaitsForEarlier())
            continue;
        if (run->call_.retry_count > 0) {
            run->StartAttempt();
            continue;
        }
        run->End();
        run->failed_(run->Failed());
    }
}

void RequestRun::StartAttempt() {
    HttpRequest request;
    if (call_.type == REQ_TYPE::HTTP_GET) {
        const std::string query = Http::EncodeForm(call_.fields);
        request = HttpRequest::Get(query.empty() ? call_.address : call_.address + "?" + query);
    } else if (call_.json.empty()) request = HttpRequest::PostForm(call_.address, call_.fields);
    else request = HttpRequest::PostJson(call_.address, call_.json);
    request.headers.emplace_back("Accept", "application/json");
    request.headers.emplace_back("X-Request-Id", call_.id);
    PlayerKey::AddTo(request, {OBManager::BaseURL(), ProjectManager::ServiceAddress()});
    BaseRequest::RequestSize += Kilobytes(request.url.size() + request.body.size(), request.headers);
    // Log only the path: the full address of a GET request holds the secret key.
    Log::Debug("Online", "{} {}", call_.type == REQ_TYPE::HTTP_GET ? "GET" : "POST", call_.path);
    --call_.retry_count;
    ++open_;
    lastStart_ = Time::Wall();
    attempts_.push_back(Http::Send(std::move(request), {this, [this, asked = Time::Unscaled()](const HttpReply& reply) {
                                                            OnReply(reply, asked);
                                                        }}));
}

void RequestRun::OnReply(const HttpReply& reply, double asked) {
    auto self = shared_from_this();
    auto answered = reply.Ok() ? engine::DateTime::Parse(reply.Header("Date")) : std::nullopt;
    if (answered && call_.address.starts_with(OBManager::BaseURL()))
        GameClock::SetServer(answered->UnixSeconds(), asked);
    --open_;
    BaseRequest::ResponseSize += Kilobytes(reply.body.size(), reply.headers);
    Log::Debug("Online", "{} answered {} ({:.1f} KB sent, {:.1f} KB received in all)", call_.path, reply.status,
               BaseRequest::RequestSize, BaseRequest::ResponseSize);
    Result<Json> answer = reply.Ok() ? Json::Parse(reply.body) : Fail("{}", reply.error);
    if (answer) answer->CutLists();
    bool readable = answer && answer->Has("status");
    if (!reply.Ok()) NoteFailure(reply);
    if (!readable && open_ > 0) return;
    if (!readable && call_.retry_count > 0) return StartAttempt();
    End();
    if (reply.Ok()) return ReadReply(readable ? *answer : Json());
    failed_(Failed());
}

void RequestRun::NoteFailure(const HttpReply& reply) {
    lastError_ = reply.error;
    if (firstFailure_) return;
    std::string status = reply.status ? std::to_string(reply.status) : "TIME OUT";
    std::string date = reply.status ? std::string(reply.Header("Date")) : std::to_string(GameClock::Seconds());
    firstFailure_ = std::make_shared<Json>(Json::Object({{"STATUS", status}, {"DATE", date}}));
}
OBException RequestRun::Failed() const {
    OBException error = Broken(OBException::ServerError, "Server error: " + lastError_);
    error.extra_data = firstFailure_;
    return error;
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
    if (status == "ok") return answered_(reply);
    if (!call_.address.starts_with(OBManager::BaseURL()) && !status.empty() && status != "error")
        return failed_(Broken(OBException::ServerError, "Server error: " + reply["status"].Text()));
    const bool isMaintenance = status == "maintenance";
    const Json& error = reply["error"];
    // An error without a code is no refusal: what the call asked for may have happened.
    if (!isMaintenance && !error.Has("code")) {
        Log::Debug("Online", "{}: it begins with {}", call_.path, reply.Print().substr(0, 200));
        return failed_(Broken(OBException::ServerError, "Invalid JSON in output"));
    }
    OBException refusal{error["code"].Int(), error["code_str"].Text(), error["message"].Text()};
    if (error["extra_data"]) refusal.extra_data = std::make_shared<Json>(error["extra_data"]);
    refusal.path = call_.path, refusal.isMaintenance = isMaintenance;
    failed_(refusal);
}
