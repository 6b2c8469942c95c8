#include "online/clan/QV_AsyncClanActivities.h"

#include <algorithm>

#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "online/backend/ClanActivityManager.h"
#include "online/backend/OBClan.h"
#include "online/backend/OBException.h"
#include "online/backend/OBGiftRequest.h"
#include "online/backend/OBManager.h"
#include "online/backend/OBUser.h"
#include "online/clan/QV_AsyncClan.h"
#include "online/clan/QV_AsyncClanMembers.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivities.h"
#include "online/clan/QV_ClanActivity.h"
#include "online/clan/QV_ClanActivityItemRequested.h"
#include "online/records/QV_GlobalInventory.h"
#include "online/records/QV_Item.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/records/QV_UserInventory.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncInventory.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_Route.h"

using S = QV_AsyncMultiplayer;

// ---- The feed ----

static const std::string& PollTag() {
    static const std::string tag = QV_Route{QV_Route::Background, "", ""}.Text();
    return tag;
}

void QV_AsyncClanActivities::Start() {
    if (!MayAsk() || !Own()) return;
    constexpr std::int64_t Day = 86400;
    std::int64_t lookBack = QV_ServerLayer::ClanActivityBeforeSeconds;
    OBManager::instance->clanActivityPollConfig = {QV_ServerLayer::ClanActivityPollInterval,
                                                   QV_ServerLayer::ClanActivityPollMsgLimit};
    ClanActivityManager::StartActivityPoll(Own()->Get_OBClan(), GameClock::Seconds() - (lookBack < 60 ? Day : lookBack),
                                           PollTag());
}
void QV_AsyncClanActivities::Stop() {
    ClanActivityManager::StopActivityPoll();
    isFetching_ = IsActivitiesPolledOnce = false;
}
void QV_AsyncClanActivities::PauseClanActivityPolling() { ClanActivityManager::PauseActivityPoll(); }
void QV_AsyncClanActivities::ResumeClanActivityPolling() {
    if (MayAsk() && Own()) ClanActivityManager::ResumeActivityPoll(Own()->Get_OBClan(), PollTag());
}
void QV_AsyncClanActivities::FetchNextClanActivities(Tag tag) {
    if (!MayAsk() || !Own() || isFetching_ || !ClanActivityManager::IsRunning() || !InitialCheck(tag)) return;
    isFetching_ = true;
    ClanActivityManager::FetchNextActivities(tag);
}
void QV_AsyncClanActivities::BrokenOff(const OBException& error, const QV_Route& route) {
    ClanActivityManager::OnError();
    if (error.path.ends_with("/activities") && route.kind != QV_Route::Background) isFetching_ = false;
}

void QV_AsyncClanActivities::OnActivities(const OBClan& clan, const std::vector<OBActivityRecord>& records, Tag tag) {
    if (!IsOwn(clan)) return;
    Ptr<QV_Clan> own = Own();
    IsActivitiesPolledOnce = true;
    std::int64_t before = own->activities->lastActivityTimeStamp;
    List<QV_ClanActivity> added;
    for (const OBActivityRecord& record : records)
        if (!own->activities->GetActivity(record.id))
            if (auto activity = own->activities->AddActivity(record)) added.push_back(activity);
    own->activities->Tidy();
    OnClanActivitiesReceived(own->activities, added, tag);
    ActOn(*own, tag);
    if (before < 1 || before >= Player()->loggedInOn) return;
    if (auto missed = own->activities->GetUserMissedGiftingActivities(before); !missed.empty())
        OnClanMissedDonationNotification(missed);
}

// What has happened makes other things here old.
void QV_AsyncClanActivities::ActOn(QV_Clan& clan, Tag tag) {
    QV_ClanActivities::News news = clan.activities->TakeNews();
    for (auto& asked : news.requested) OnClanDonationRequestReceived(asked.activity, asked.user, asked.quantity, tag);
    for (auto& given : news.received) OnClanDonationReceived(given.activity, given.user, given.quantity, tag);
    if (news.membersChanged) QV_AsyncClanMembers::Instance->GetClanMembers(true, news.tag);
    if (news.detailsChanged) QV_AsyncClan::Instance->GetClanInfo(clan.id, false, news.tag);
    if (news.requestsChanged) QV_AsyncClanMembers::Instance->GetClanJoinRequests("");
    if (!news.received.empty()) QV_AsyncInventory::Instance->LoadUserInventory("");
}

// ---- Posting ----

void QV_AsyncClanActivities::PostClanActivity(ActivityType type, Text customData, Tag tag) {
    if (!customData.empty()) PostClanActivity(type, TextMap{{"customData", customData}}, tag);
}
void QV_AsyncClanActivities::PostClanActivity(ActivityType type, const TextMap& data, Tag tag) {
    if (!MayAsk() || !Own() || data.empty() || type == ActivityType::NONE || !InitialCheck(tag)) return;
    Json sent = Json::Object();
    for (auto& [key, value] : data) sent.Set(key, value);
    if (!tag.empty()) sent.Set("tag", tag);
    Own()->Get_OBClan()->PostActivity(PlayerUser(), std::string(engine::NameOf(type)), sent, tag);
}

// ---- Items ----

void QV_AsyncClanActivities::SendItemRequests(Ptr<QV_Item> item, std::int64_t expirySeconds, Tag tag) {
    if (MayAsk() && Own() && item && item->quantity > 0 && InitialCheck(tag))
        OBGiftRequest::Ask(PlayerUser(), item->id, item->quantity, expirySeconds, tag);
}

void QV_AsyncClanActivities::ReplyItemRequest(Text requestId, Text itemId, Tag tag) {
    if (MayAsk() && InitialCheck(tag))
        OBGiftRequest{.request_id = requestId, .item = itemId}.Give(PlayerUser(), 1, tag);
}

// ---- Answers ----

void QV_AsyncClanActivities::Created() {
    using Events::Clan;
    using Events::Gifts;
    Clan::OnClanActivityFeedRetrieved.Add(
        this, [this](Ptr<OBClan> clan, const std::vector<OBActivityRecord>& records, Tag marked) {
            QV_Route route = QV_Route::Read(marked);
            if (route.kind != QV_Route::Background) isFetching_ = false;
            OnSuccess(route.tag, route.kind == QV_Route::Background);
            if (isPlayerValid()) OnActivities(*clan, records, route.tag);
        });
    Clan::OnClanActivityFeedFailed.Add(this, [this](const OBException& error, Tag marked) {
        QV_Route route = QV_Route::Read(marked);
        if (route.kind != QV_Route::Background) isFetching_ = false;
        OnFaliure(error, route.tag, route.kind == QV_Route::Background);
    });
    auto changed = [this] {
        FetchNextClanActivities("");
        TellOthers([](QV_ChatHandler& chat) { chat.SendActivityRefresh(); });
    };
    Clan::OnClanActivityPosted.Add(this, [changed](Ptr<OBUser>, Ptr<OBClan>, Tag tag) { OnSuccess(tag), changed(); });
    Clan::OnClanActivityPostFailed.Add(this, [](const OBException& error, Tag tag) { OnFaliure(error, tag); });

    Gifts::OnNewGiftRequestSuccess.Add(this, [changed](const OBGiftRequest& request, Tag tag) {
        OnSuccess(tag);
        OnSendItemRequestsSuccessEvent(Make<QV_Item>(request.item, "", request.quantity), tag);
        changed();
    });
    ForwardRefusal(Gifts::OnNewGiftRequestFailed, OnSendItemRequestsFailureEvent);
    Gifts::OnGiftReplySuccess.Add(this, [changed](const OBGiftRequest& request, std::int64_t given, Tag tag) {
        OnSuccess(tag);
        OnReplyItemRequestSuccessEvent(Make<QV_Item>(request.item, "", given), tag);
        changed();
    });
    Forward(Gifts::OnGiftReplyFailed, OnReplyItemRequestFailureEvent);
    QV_AsyncChat::OnClanActivityRefresh.Add(this, [this] { FetchNextClanActivities(""); });
}
