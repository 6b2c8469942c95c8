#include "config/Localization.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/scene/Time.h"
#include "online/backend/Ask.h"
#include "online/backend/TimerCalls.h"
#include "online/records/LeagueCalls.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_User.h"
#include "online/service/AsyncErrorHandler.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "platform/internet/Online.h"

using S = QV_AsyncMultiplayer;
using Trouble = AsyncErrorHandler::AsyncErrorTypes;

static bool IsOpen(const ServiceCall& way) {
    if (S::Instance && !QV_ServerLayer::IsEnabled) return false;
    const bool isAboutAlliances = way.path.find("groups/clan") != way.path.npos;
    return !isAboutAlliances || QV_ServerLayer::IsClanEnabled || !S::Instance;
}

void ServiceGate::Send(BaseRequest request, const ServiceCall& way, bool isWhole, const Ended& ended) {
    request.retry_count = way.attempts, request.connect_timeout = way.patience;
    auto end = [ended](const Json* reply, const OBException& error) {
        try {
            ended(reply, error);
        } catch (...) {  // an error in the caller's code; the call itself was fine
            engine::ReportHandlerError();
        }
    };
    if (!isWhole || !IsOpen(way))
        return MainThread::Post([end] { end(nullptr, {OBException::Nobody, "E_NOBODY", "nobody to ask about"}); });
    bool isCounted = S::Instance && !way.inBackground;
    if (S::Instance) S::Instance->WatchNetwork();
    if (isCounted) ++S::requestCount_;
    auto hasLeft = [=, signIn = S::signIn_] {
        if (signIn == S::signIn_) return false;
        end(nullptr, {OBException::SignedOut, "E_SIGNED_OUT", "the player has signed out"});
        return true;
    };
    request.Execute(
        [=](const Json& reply) {
            if (isCounted) S::EndRequest();
            S::OnSuccessEvent();
            if (!hasLeft()) end(&reply, {});
        },
        [=, askedAs = S::userName](const OBException& error) {
            if (isCounted) S::EndRequest();
            Log::Debug("Online", "{} failed: {}", error.path, error.Message());
            if (hasLeft()) return;
            if (S::Instance) S::Instance->Tell(error);
            const bool isOfProfile = way.type == GET && way.path == GetProfile::Way.path;
            if (error.err_str != "E_NO_PROFILE" || isOfProfile || !S::IsUserLoggedIn) return end(nullptr, error);
            S::Instance->LookForNewName(askedAs, [=](bool isRefused) {
                if (!hasLeft()) end(nullptr, isRefused ? error : OBException{OBException::Nobody, "E_NOBODY", askedAs});
            });
        });
}

const engine::Json& ServiceGate::Answer(const engine::Json& reply, const ServiceCall& way, std::string_view needed) {
    std::string_view place = way.otherwise.empty() || reply.Has(way.answer) ? way.answer : way.otherwise;
    if (needed.empty()) needed = place;
    if (!needed.empty() && !reply[needed]) throw std::runtime_error(fmt::format("\"{}\" is missing", needed));
    return place.empty() ? reply : reply[place];
}

OBException ServiceGate::Unreadable(const std::string& path, const std::string& why) {
    Log::Warn("Online", "{}: the answer can't be read: {}", path, why);
    return {OBException::Unreadable, "E_SERVER_ERROR", why, nullptr, path};
}

void S::EndRequest() { requestCount_ = std::max(requestCount_ - 1, 0); }

bool S::WatchNetwork() {
    bool available = Online();
    if (networkInterval_ > 0 && available != networkStatus_) {
        networkStatus_ = available;
        TellNetwork(available);
        if (available && QV_ServerLayer::IsAutoSyncTime) prevSyncTime_ = Time::Unscaled(), GetCurrentTime();
    }
    return available;
}
void S::TellNetwork(bool available) {
    if (available) AsyncErrorHandler::OnAsyncNetworkErrorEvent(Trouble::Online, "");
    else AsyncErrorHandler::OnAsyncNetworkErrorEvent(Trouble::Offline, Localize("k_POP_NETWORK_NULL"));
}
// Also reports the present state of the network.
void S::StartAutoNetworkCheck(int seconds) {
    if (seconds < 1) return;
    networkInterval_ = seconds;
    networkChecked_ = Time::Unscaled();
    networkStatus_ = Online();
    TellNetwork(networkStatus_);
}

// Reports an error that any call can meet, but changes no records: a player whose alliance can't be loaded for a moment
// is still a member.
void S::Tell(const OBException& error) {
    if (error.isMaintenance) AsyncErrorHandler::OnAsyncNetworkErrorEvent(Trouble::ServerMaintiance, error.err_msg);
    else if (error.err_code == OBException::NoNetwork) TellNetwork(false);
    else if (error.err_code == OBException::ServerError) TellServerError(error);
    else if (error.err_str == "E_PROFILE_LOCKED")
        AsyncErrorHandler::OnAsyncNetworkErrorEvent(Trouble::UserLock, error.err_msg);
}

// Checks whether the player has a new name, from another device or from a call whose answer was lost. Only the profile
// can still be found under the old name.
void S::LookForNewName(Text askedAs, const std::function<void(bool)>& heard) {
    AskService(GetProfile::Own(), {this, [=](auto& now) { heard(!now.IsLost() && IsMatched(askedAs, userName)); }});
}

std::string S::TellFailure(const OBException& error) {
    auto extra = [&](const char* name) { return error.extra_data ? (*error.extra_data)[name].Text() : ""; };
    // Calls have no tags. The empty field stays, because readers of this line may count its fields.
    std::string line = fmt::format("UserName: {};FiringUrl: {};Tag: ;Status: {};Date: {};", userName, error.path,
                                   extra("STATUS"), extra("DATE"));
    Log::Warn("Online", "{}", line);
    AsyncErrorHandler::OnRequestFailed(line);
    return line;
}

void S::TellServerError(const OBException& error) {
    // Doesn't report errors of these calls: the clock goes on without the service, and leagues may have a server of
    // their own.
    constexpr std::string_view Aside[]{GetServerTime::Way.path, GetLeagues::Way.path, "userParticipate/",
                                       "fetchOpponentInfo"};
    if (std::ranges::any_of(Aside, [&](std::string_view path) { return error.path.starts_with(path); })) return;
    if (!IsTimerInitialized && std::exchange(mayRetryTime_, false)) return GetCurrentTime_QV(error);
    AsyncErrorHandler::OnAsyncNetworkErrorEvent(Trouble::serverError, TellFailure(error));
}
