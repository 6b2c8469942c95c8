#include "hub/AsyncAllianceNotices.h"

#include <algorithm>

#include "alliance/AllianceManager.h"
#include "config/Localization.h"
#include "config/inbox/Reward.h"
#include "core/GameTypes.h"
#include "engine/widgets/UILabel.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanCalls.h"
#include "online/clan/ClanMembership.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanInvites.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_Player.h"
#include "player/PlayerData.h"
#include "player/items/EconomyEvents.h"
#include "player/items/InboxMessage.h"
#include "player/items/XpLevels.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelNotificationEvents.h"

// Updates the invitations in the inbox. Of each alliance, only the latest one stays.
static void BringInvites() {
    Ptr<QV_Player> player = QV_SignedIn::Player();
    if (!InboxMessage::TakesInvites()) return;
    if (!player || !player->clanInvites || !XpLevels::IsModeOpen(eGameMode::ALLIANCE_EVENT)) return;
    const QV_ClanInvites& invites = *player->clanInvites;
    auto isOpen = [&](const Ptr<QV_ClanInvite>& invite) {
        return invite && !player->IsJoinedToClan(invite->id) && invites.OpenFrom(invite->id) == invite;
    };
    for (const InboxMessage& message : InboxMessage::All())
        if (message.m_isInvite && !isOpen(invites.GetInvite(message.m_productId)))
            message.m_RefRewardMsg->SetIsRewardCollected(true);
    std::string news;
    // Invitations may still come if the player wants none, because a leader's game may not know that yet.
    const bool wantsAny = AllianceManager::Instance->ReceiveInvites();
    for (auto& invite : invites.inviteList) {
        if (!wantsAny || !isOpen(invite)) continue;
        std::string name = "[" + invite->clan->tag + "] " + invite->clan->name;
        const bool isSigned = !invite->sender.empty();
        const std::string text =
            isSigned ? Localize("k_ALLIANCE_INVITE_FROM", name, MachineSign::InText(invite->sender, invite->senderName))
                     : Localize("k_ALLIANCE_INVITE_DESC", name);
        if (!InboxMessage::PushInvite(Localize("k_ALLIANCE_INVITE_TITLE", name), text, invite->expiresAt * 1000,
                                      invite->inviteID))
            continue;
        news = isSigned ? Localize("k_ALLIANCE_INVITE_NEWS", UILabel::Plain(name),
                                   MachineSign::NameOf(invite->sender, invite->senderName))
                        : Localize("k_ALLIANCE_NON_INTRUSIVE_INVITE");
        AsyncAllianceNotices::OnInvitedEvent(*invite->clan);
    }
    PanelMenuPlayerEvents::OnInboxRefreshEvent(InboxMessage::CountUnread(), 0);
    if (!news.empty()) PanelNotificationEvents::AddMessage("Invite", news, 3, 0);
}

// If the player's new level opens alliances, fetches the invitations that came earlier.
static void AskAgain() {
    const bool isOpenNow =
        std::ranges::count(PlayerData::Instance->m_XpLevels->levelUpModes, eGameMode::ALLIANCE_EVENT);
    if (isOpenNow && QV_SignedIn::IsInitialized()) AskService(GetPendingClanInvites{QV_SignedIn::Me()});
}

AsyncAllianceNotices::AsyncAllianceNotices() {
    EconomyEvents::OnLevelReached.Add(this, [](auto&&) { AskAgain(); });
    QV_ClanInvites::OnInvitesEvent.Add(this, [](auto&&...) { BringInvites(); });
    ClanMembership::OnPlayerJoinedClanEvent.Add(this, [](auto&&...) {
        BringInvites();
        PanelNotificationEvents::Forget("Invite");
    });
}
