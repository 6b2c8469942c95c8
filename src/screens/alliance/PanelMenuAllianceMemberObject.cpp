#include "screens/alliance/PanelMenuAllianceMemberObject.h"

#include <algorithm>

#include "alliance/AllianceRating.h"
#include "alliance/AllianceTexts.h"
#include "config/Localization.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Theme.h"
#include "hub/AsyncGameManager.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncChat.h"
#include "player/AccountLevel.h"
#include "progression/PlayerProfileData.h"
#include "robots/SquadInfo.h"
#include "screens/alliance/AllianceSign.h"
#include "ui/events/PanelMenuSocialEvents.h"
#include "ui/events/PanelTooltipEvents.h"

LAYOUT_CLASS(PanelMenuAllianceMemberObject);

void PanelMenuAllianceMemberObject::EnableRole(::ClanRole role, int count) {
    cachedRole = role, _user = nullptr;
    Object().SetActive(true);
    objRoleName->SetActive(true), objMemberName->SetActive(false);
    labelRoleName->SetText(AllianceTexts::Role(role, count > 1));
}

void PanelMenuAllianceMemberObject::EnableMember(Ptr<QV_User> user, int rank, std::int64_t loyalty, bool isOnline) {
    _user = user, cachedRole = user->clanRole;
    Object().SetActive(true);
    objRoleName->SetActive(false), objMemberName->SetActive(true);
    bool isPlayer = user->IsMatched(QV_SignedIn::userName);
    spriteBkg->SetSprite(isPlayer ? "ButtonBlue" : "ButtonMetalBlack");
    bool isLocked = user->IsAbandoned();
    Color dim = Theme::GetColor(isPlayer ? "white" : "dim");
    static constexpr const char* Medals[] = {"GoldRankLow", "SilverRankLow", "BronzeRankLow"};
    bool hasMedal = loyalty > 0 && rank <= int(std::size(Medals));
    SetActive(spriteRank, hasMedal);
    if (hasMedal) spriteRank->SetColor(Theme::GetColor(Medals[rank - 1]));
    labelRank->SetNumber(rank), labelRank->SetColor(hasMedal ? Color::White : dim);
    spriteRole->SetSprite(AllianceTexts::RoleSprite(cachedRole));
    objSeasonPass->SetActive(PlayerProfileData::HasSeasonPass(user->extras));
    labelName->SetColor(isLocked ? Theme::GetColor("red") : Color::White);
    labelRole->SetColor(isLocked ? Theme::GetColor("red") : dim);
    // The game has newer data about its own player than the list.
    if (isPlayer) ShowRobot(*textureCharacter, *spriteFrame, PlayerProfileData::Face());
    else ShowBestRobot(*textureCharacter, *spriteFrame, user->customData);
    labelName->SetText(MachineSign::Name(*user));
    labelRole->SetText(isLocked ? Localize("k_POP_HACKER_TITLE")
                                : Localize("k_LEVEL_LABEL", isPlayer ? AccountLevel::OfPlayer()
                                                                     : std::max(1, user->profileScores->level)));
    labelLoyalty->SetText(FormatText("{0:N0}", loyalty));
    spriteOnline->SetActive(isOnline && !user->bIsBot);
}

void PanelMenuAllianceMemberObject::OnButton_Select() {
    if (!_user) return;
    const bool isOwn = _user->IsMatched(QV_SignedIn::userName);
    PanelMenuSocialEvents::OnProfileWantedEvent(isOwn ? "" : _user->userName);
}

void PanelMenuAllianceMemberObject::OnButton_Info() {
    const char* end = cachedRole == ::ClanRole::owner       ? "LEADER"
                      : cachedRole == ::ClanRole::co_leader ? "CO_LEADER"
                      : cachedRole == ::ClanRole::rookie    ? "ROOKIE"
                                                            : "MEMBER";
    const int width = cachedRole == ::ClanRole::owner ? 470 : 512;
    PanelTooltipEvents::AttemptShowTooltip(buttonInfo.Get(), 1, Localize(std::string("k_ALLIANCE_HELP_MEMBERS_") + end),
                                           32, width, 0.33f, 5);
}

void PanelMenuAllianceMemberObject::OnButton_SeasonPass() {
    PanelTooltipEvents::AttemptShowTooltip(objSeasonPass.Get(), 1, Localize("k_POP_OBJ_SEASON_TOOLTIP"), 32, 312, 0.15f,
                                           1.5f);
}

void AllianceMemberList::Show(const QV_Clan& clan, UITable& table, UIScrollView& scroll) {
    struct Entry {
        Ptr<QV_User> user;
        int role;
        std::int64_t loyalty;
    };
    std::vector<Entry> members;
    for (auto& user : clan.members) members.push_back({user, -int(user->clanRole), AllianceRating::LoyaltyOf(*user)});
    StableSort(members, std::greater(), [](const Entry& entry) {
        return std::tuple(entry.role, entry.loyalty, entry.user->profileScores->level);
    });
    std::size_t used = 0;
    auto next = [&]() -> PanelMenuAllianceMemberObject* {
        if (used == rows_.size()) rows_.push_back(&Layout::Make<PanelMenuAllianceMemberObject>(table));
        return rows_[used++].Get();
    };
    QV_ChatHandler* chat = QV_AsyncChat::Instance ? QV_AsyncChat::Instance->ChatHandler() : nullptr;
    const Ptr<QV_ChatChannel> room = chat ? chat->GetChannel(QV_ChatChannel::ChannelType::Clan) : nullptr;
    ::ClanRole role = ::ClanRole::none;
    auto place = [&](const Entry& entry) {
        return 1 + int(std::ranges::count_if(members, [&](const Entry& other) {
                   return other.loyalty > entry.loyalty || (other.loyalty == entry.loyalty && &other < &entry);
               }));
    };
    for (const Entry& entry : members) {
        if (std::exchange(role, entry.user->clanRole) != role) next()->EnableRole(role, clan.GetCount(role));
        next()->EnableMember(entry.user, place(entry), entry.loyalty, room && room->HasUser(entry.user->userName));
    }
    for (std::size_t i = used; i < rows_.size(); ++i) rows_[i]->Object().SetActive(false);
    table.Reposition();
    scroll.InvalidateBounds();
    scroll.UpdatePosition();
}
