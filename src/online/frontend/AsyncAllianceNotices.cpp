#include "online/frontend/AsyncAllianceNotices.h"

#include "alliance/AllianceManager.h"
#include "config/Localization.h"
#include "config/inbox/Reward.h"
#include "core/GameClock.h"
#include "economy/InboxMessage.h"
#include "engine/base/Json.h"
#include "online/clan/QV_AsyncClan.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanInvites.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "plugins/internet/QVAsyncTimer.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelNotificationEvents.h"

using API = AsyncAlliance::AllianceAPIs;

namespace {

// Titles and good news; the parts of their keys.
struct AnswerTexts {
    API request;
    const char *title, *success;
};
constexpr AnswerTexts Texts[] = {{API::Search, "SEARCH", ""},
                                 {API::JoinRequest, "JOIN", "JOIN_SUC"},
                                 {API::AutoJoined, "JOIN", ""},
                                 {API::RespondJoins, "JOIN", ""},
                                 {API::LeaveClan, "LEAVE", "LEAVE_SUC"},
                                 {API::Create, "CREATE", "CREATE_SUC"},
                                 {API::RemoveMember, "REMOVE", "REMOVE_OTHER"},
                                 {API::DeleteClan, "DELETE", "DELETE_SUC"},
                                 {API::TransferOwnership, "TRANSFER", "TRANSFER_SUC"},
                                 {API::PromoteMember, "PROMOTE", "PROMOTE_SUC"},
                                 {API::DemoteMember, "DEMOTE", "DEMOTE_SUC"},
                                 {API::SendItem, "ASK", ""}};

std::string RefusedName(const engine::Json* details) {
    std::string attribute = details ? (*details)["attr"].Text() : "";
    if (attribute.find("tag") != attribute.npos) return "TAG_IN";
    return attribute == "description" ? "DESC_IN" : "NAME_IN";
}

std::string RefusalText(const AllianceServerRespond& answer) {
    const std::string& error = answer.error;
    std::string key;
    if (error == "E_GROUP_NAME_EXISTS") key = "NAME";
    else if (error == "E_GROUP_ATTR_VALIDATION_FAILED") key = RefusedName(answer.details.get());
    else if (error == "E_GROUP_CLAN_MEMBERSHIP_INVALID") key = "INV";
    else if (error == "E_GROUP_CLAN_MEMBERSHIP_REQUEST_PENDING") key = "JOIN";
    else if (error == "E_GIFT_REQUEST_EXPIRED") key = "REQUEST_EXPIRED";
    else if (error == "E_GIFT_QUOTA_EXCEEDED") key = "REQUEST";
    else if (error == "E_GROUP_MEMBERSHIP_FULL") key = answer.apiType == API::PromoteMember ? "PROMOTE" : "FULL";
    if (key.empty()) return Localize("k_ALLIANCE_SERVER_ERROR");
    std::string text = Localize("k_POP_ALLIANCE_AL_ERROR_" + key);
    std::int64_t wait = key == "REQUEST" && answer.details ? (*answer.details)["remaining_time"].Long() : 0;
    return wait > 0 ? text + "\n[FFFF00]" + QVAsyncTimer::FormattedTime(wait) + "[-]" : text;
}

// The inbox has the invitations that can still be accepted, of each alliance the latest.
void BringInvites() {
    const Ptr<QV_Player>& player = QV_AsyncMultiplayer::Instance->player;
    if (!player || !player->clanInvites) return;
    const QV_ClanInvites& invites = *player->clanInvites;
    auto isOpen = [&](const Ptr<QV_ClanInvite>& invite) {
        return invite && invite->IsValid() && invite->clan && !player->IsJoinedToClan(invite->id) &&
               invites.GetClanInvites(invite->id).back() == invite;
    };
    for (const InboxMessage& message : InboxMessage::All())
        if (message.m_isInvite && !isOpen(invites.GetInvite(message.m_productId)))
            message.m_RefRewardMsg->SetIsRewardCollected(true);
    bool isNew = false;
    for (auto& invite : invites.inviteList) {
        if (!isOpen(invite)) continue;
        std::string name = "[" + invite->clan->tag + "] " + invite->clan->name;
        isNew |= InboxMessage::PushInvite(Localize("k_ALLIANCE_INVITE_TITLE", name),
                                          Localize("k_ALLIANCE_INVITE_DESC", name), invite->expiresAt * 1000,
                                          invite->inviteID);
    }
    PanelMenuPlayerEvents::OnInboxRefreshEvent(InboxMessage::CountUnread(), 0);
    if (isNew) PanelNotificationEvents::AddMessage("", Localize("k_ALLIANCE_NON_INTRUSIVE_INVITE"), 3, 0);
}

}  // namespace

AsyncAllianceNotices::AsyncAllianceNotices() {
    AsyncAlliance::AllianceServerResponseEvent.Add(this, &AsyncAllianceNotices::OnAnswer);
    QV_AsyncClan::OnGetPendingClanInvitesSuccessEvent.Add(this, [](auto&&...) { BringInvites(); });
    QV_AsyncClan::OnPlayerJoinedClanEvent.Add(this, [](auto&&...) { BringInvites(); });
    QV_AsyncClan::OnClanJoinRequestFailureEvent.Add(this, [](auto&&...) { BringInvites(); });
}

void AsyncAllianceNotices::Wait(API request) {
    awaited_ = request;
    PanelConnectingEvents::OnDisplayConnectEvent(Localize("k_CONNECT_MISC"));
}

void AsyncAllianceNotices::OnAnswer(const AllianceServerRespond& answer) {
    bool isAwaited = awaited_ != API::None && answer.apiType == awaited_;
    if (isAwaited) {
        awaited_ = API::None;
        PanelConnectingEvents::OnHideConnectEvent();
    }
    if (!isAwaited || answer.isSilent || answer.error == "E_GROUP_CLAN_PERMISSION_DENIED") return;
    auto row = std::ranges::find(Texts, answer.apiType, &AnswerTexts::request);
    std::string title = row == std::end(Texts) ? "k_ALLIANCE_SERVER_ERROR_TITLE"
                                               : std::string("k_POP_ALLIANCE_AL_") + row->title + "_TITLE";
    std::string text = !answer.isSuccess ? RefusalText(answer)
                       : row != std::end(Texts) && row->success[0] != '\0'
                           ? Localize(std::string("k_POP_ALLIANCE_AL_") + row->success)
                           : answer.name;
    if (!text.empty())
        PopupManager::Ask("PanelPopupOk", "",
                          {.title = Localize(title), .body = text, .center = Localize("k_BUTTON_OK"), .inFront = true});
}
