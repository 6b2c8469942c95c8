#include "screens/alliance/PanelPopupAllianceLeaderboard.h"

#include <algorithm>
#include <utility>

#include "config/Localization.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "engine/widgets/Theme.h"
#include "hub/AsyncGameManager.h"
#include "online/backend/Ask.h"
#include "online/clan/AsyncAlliance.h"
#include "online/clan/ClanMembership.h"
#include "online/clan/QV_Clan.h"
#include "online/records/BoardCalls.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "player/ProfileSelectData.h"
#include "progression/PlayerProfileData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/Seasons.h"
#include "screens/squad/SquadLook.h"
#include "ui/UISounds.h"
#include "ui/events/PanelTooltipEvents.h"

LAYOUT_CLASS(PanelPopupAllianceLeaderboardObject);
LAYOUT_CLASS(PanelPopupAllianceLeaderboard);

void PanelPopupAllianceLeaderboardObject::EnablePlayer(const LeaderboardPlayer& player) {
    PanelPopupLeaderboardObject::EnablePlayer(player);
    const bool isAlliance = !player.ClanId.empty(), isGap = player.Rank < 1, hasRobot = !isAlliance && !isGap;
    sign->Object().SetActive(isAlliance);
    textureCharacter->Object().SetActive(hasRobot);
    SetActive(spriteFrame, hasRobot);
    if (isAlliance) sign->Show(ParseInt(AsyncAlliance::ClanIcon(player.CustomData), 1));
    else if (hasRobot) ShowBestRobot(*textureCharacter, *spriteFrame, player.CustomData);
    if (!player.HasLeft) return;
    textureCharacter->Object().SetActive(false);
    spriteFrame->SetSprite("IconQuit"), spriteFrame->SetColor(Theme::GetColor("dim"));
}

void PanelPopupAllianceLeaderboard::Open(Ptr<EventData> season) {
    auto& popup = PopupManager::Open<PanelPopupAllianceLeaderboard>();
    if ((popup._season = season)) {
        EventData::OnScoreUpdatedEvent.Add(&popup, [&popup](EventData& event, auto&&...) {
            if (&event == popup._season.Get()) popup.ShowSeason();
        });
    }
    ClanMembership::OnClanMembersEvent.Add(&popup, [&popup] {
        if (popup._local && !popup._season) popup.ShowMembers();
    });
    // Opens with the members of the player's alliance or, for a season, with the ranking of all alliances.
    popup.ToggleLeaderboard(!season);
    popup.Watch({&popup, &PanelPopupAllianceLeaderboard::Ask});
}

void PanelPopupAllianceLeaderboard::OnButton_Local() {
    UISounds::Play("Toggle");
    ToggleLeaderboard(true);
}
void PanelPopupAllianceLeaderboard::OnButton_Global() {
    UISounds::Play("Toggle");
    ToggleLeaderboard(false);
}

void PanelPopupAllianceLeaderboard::OnButton_Help() {
    if (PanelTooltipEvents::Leave()) return;
    const char* rule =
        _season ? "k_ALLIANCE_HELP_INFO_LEADERBOARD_POINTS" : "k_ALLIANCE_HELP_INFO_LEADERBOARD_STRENGTH";
    constexpr float Distance = 32;
    PanelTooltipEvents::AttemptShowTooltip(buttonHelp.Get(), 1, Localize(rule), Distance, 512, 0.33f, 5);
}

void PanelPopupAllianceLeaderboard::ToggleLeaderboard(bool local) {
    PanelTooltipEvents::Leave();
    _local = local;
    spriteLocal->SetSprite(local ? "ButtonBlue" : "ButtonDark");
    spriteGlobal->SetSprite(local ? "ButtonDark" : "ButtonBlue");
    _isNew = true;
    Ask();
    if (_season) ShowSeason();
}

void PanelPopupAllianceLeaderboard::Ask() {
    if (_season) return AskForSeason();
    if (_local) ShowMembers();
    else ShowAlliances();
    if (_local && _alliances) return;
    constexpr int MostRows = 50;
    AskService(GetBoard::Own(QV_ServerLayer::GlobalLeaderboardId, MostRows),
               {this, [this](auto& board) {
                    _hasFailed = !board;
                    if (board) _alliances = LeaderboardPlayer::RowsOf(**board, false);
                    if (!_local) ShowAlliances();
                }});
}

void PanelPopupAllianceLeaderboard::ShowAlliances() {
    const std::string title = Localize("k_ALLIANCE_STRONGEST");
    if (_alliances) Show(title, *_alliances);
    else if (_isNew) ShowPopup(title, {});
    objEmpty->Get<UILabel>()->SetKey(_alliances   ? "k_ALLIANCE_AL_GLOBAL_ALLIANCE_LB_EMPTY"
                                     : _hasFailed ? "k_ALLIANCE_AL_GLOBAL_ALLIANCE_LB_F"
                                                  : "k_CONNECT_FETCH");
}

void PanelPopupAllianceLeaderboard::AskForSeason() {
    auto answered = [this](auto&, bool isThere) {
        if (!isThere && !std::exchange(_hasFailed, true)) ShowSeason();
    };
    _hasFailed |= !EventManager::Instance->GetLeaderboards(*_season, {}, {this, answered});
}

void PanelPopupAllianceLeaderboard::Show(const std::string& title, const std::vector<LeaderboardPlayer>& rows) {
    if (std::exchange(_isNew, false)) ShowPopup(title, rows);
    else Follow(rows);
}

// Marks players who have left the alliance, and those whose profiles are locked.
static void ShowMembership(std::vector<LeaderboardPlayer>& rows, bool isOwn) {
    Ptr<QV_Clan> clan = QV_AsyncMultiplayer::Instance->Clan();
    bool isKnown = isOwn && clan && clan->HasMember(QV_AsyncMultiplayer::userName);
    for (LeaderboardPlayer& row : rows) {
        Ptr<QV_User> member = clan ? clan->GetMember(row.UserName) : nullptr;
        row.ClanTag.clear();
        row.HasLeft = isKnown && !member;
        row.IsLocked = member && member->IsAbandoned();
        if (row.HasLeft) row.Name = Localize("k_ALLIANCE_HAS_LEFT", row.Name);
    }
}

void PanelPopupAllianceLeaderboard::ShowSeason() {
    auto board = _local ? Seasons::OwnBoard(*_season) : _season->GetLeaderboardWith_lb_tag("alliance");
    bool isThere = board && board->gameScores;
    const char* text = !isThere ? "k_ALLIANCE_AL_GLOBAL_ALLIANCE_LB_F"
                       : _local ? "k_ALLIANCE_AL_MEMBERS_LB_EMPTY"
                                : "k_ALLIANCE_AL_GLOBAL_ALLIANCE_LB_EMPTY";
    objEmpty->Get<UILabel>()->SetText(isThere || _hasFailed ? Localize(text) : "");
    auto rows = isThere ? LeaderboardPlayer::RowsOf(*board->gameScores, false) : std::vector<LeaderboardPlayer>();
    // The ranking of alliances tells with which alliance the player has taken part in the season.
    const auto alliances = _season->GetLeaderboardWith_lb_tag("alliance");
    const bool isOwn = !alliances || !alliances->gameScores || !alliances->gameScores->you ||
                       alliances->gameScores->you->clanId == QV_SignedIn::ClanId();
    if (_local) ShowMembership(rows, isOwn);
    Show(_season->league->name, rows);
}

// Ranks the members by the strength of their robots.
void PanelPopupAllianceLeaderboard::ShowMembers() {
    Ptr<QV_Clan> clan = QV_AsyncMultiplayer::Instance->Clan();
    List<QV_User> members = clan ? clan->members : List<QV_User>();
    std::erase_if(members, [](auto& member) { return member->profileScores->hp < 1; });
    StableSort(members, std::greater(), [](auto& member) { return member->profileScores->hp; });
    std::vector<LeaderboardPlayer> rows;
    for (auto& member : members) {
        ProfileSelectData glance;
        glance.Load(member->customData);
        std::string strength = FormatText("{0:N0}", std::int64_t(member->profileScores->hp));
        bool isEqual = !rows.empty() && rows.back().Score == strength;
        rows.push_back({.Rank = isEqual ? rows.back().Rank : int(rows.size()) + 1,
                        .Name = AsyncGameManager::GetUserName(*member),
                        .Score = strength,
                        .Player = member->IsMatched(QV_AsyncMultiplayer::userName),
                        .Extra = SquadLook::GetShowSprite(glance.m_TeamSelectShowType),
                        .SeasonPass = PlayerProfileData::HasSeasonPass(member->extras),
                        .UserName = member->userName,
                        .CustomData = member->customData,
                        .IsBot = member->bIsBot,
                        .IsLocked = member->IsAbandoned()});
    }
    objEmpty->Get<UILabel>()->SetKey("k_ALLIANCE_AL_MEMBERS_LB_EMPTY");
    Show(Localize("k_ALLIANCE_BEST_MEMBERS"), rows);
}
