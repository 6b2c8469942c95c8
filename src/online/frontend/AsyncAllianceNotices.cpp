#include "online/frontend/AsyncAllianceNotices.h"

#include "alliance/AllianceManager.h"
#include "config/Localization.h"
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

}  // namespace

AsyncAllianceNotices::AsyncAllianceNotices() {
    AsyncAlliance::AllianceServerResponseEvent.Add(this, &AsyncAllianceNotices::OnAnswer);
    QV_AsyncClan::OnGetPendingClanInvitesSuccessEvent.Add(
        this, [](Ptr<QV_ClanInvites>, const List<QV_ClanInvite>& changed, const std::string&) {
            for (auto& invite : changed)
                if (invite->IsValid() && invite->clan &&
                    !QV_AsyncMultiplayer::Instance->player->IsJoinedToClan(invite->id))
                    InboxMessage::PushInvite(Localize("k_ALLIANCE_INVITE_TITLE", invite->clan->name),
                                             Localize("k_ALLIANCE_INVITE_DESC", invite->clan->name),
                                             invite->expiresAt * 1000, invite->inviteID);
        });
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
