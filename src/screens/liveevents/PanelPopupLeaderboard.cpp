#include "screens/liveevents/PanelPopupLeaderboard.h"

#include <algorithm>
#include <cmath>

#include "config/Localization.h"
#include "engine/base/Sort.h"
#include "engine/widgets/Theme.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "player/ProfileSelectData.h"
#include "progression/PlayerProfileData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "screens/alliance/PanelPopupAllianceClanInfo.h"
#include "screens/home/PanelPopupPlayerProfile.h"
#include "screens/squad/SquadLook.h"
#include "ui/TileList.h"
#include "ui/UISounds.h"
#include "ui/events/PanelTooltipEvents.h"

LAYOUT_CLASS(PanelPopupLeaderboardObject);
LAYOUT_CLASS(PanelPopupLeaderboard);

// Makes the rows of a leaderboard. Even where points are hidden, friends see each other's points.
std::vector<LeaderboardPlayer> LeaderboardPlayer::RowsOf(const QV_GameScores& board, bool hideScore) {
    auto isIn = [](const List<QV_GameScore>& list, const QV_GameScore& row) {
        return std::ranges::any_of(list, [&](auto& other) { return other->userName == row.userName; });
    };
    List<QV_GameScore> rows = board.global;
    const Ptr<QV_GameScore> own = board.Own();
    if (!own || !isIn(rows, *own)) rows.insert(rows.end(), board.nearBy.begin(), board.nearBy.end());
    const List<QV_GameScore> shown = rows;
    rows.insert(rows.end(), board.friends.begin(), board.friends.end());
    if (own && own->rank > 0) rows.push_back(own);
    StableSort(rows, {}, [](auto& row) { return row->rank; });
    std::vector<LeaderboardPlayer> players;
    std::vector<std::string> known;
    for (auto& row : rows) {
        if (std::ranges::count(known, row->userName) > 0) continue;
        known.push_back(row->userName);
        PlayerProfileData profile;
        profile.Load(row->extras);
        ProfileSelectData glance;
        if (!row->IsClanBased) glance.Load(row->customData);
        players.push_back({.Rank = int(row->rank),
                           .Name = row->name,
                           .Score = FormatText("{0:n0}", std::floor(row->score)),
                           .Player = own && own->IsMatched(row->userName),
                           .Extra = SquadLook::GetShowSprite(glance.m_TeamSelectShowType),
                           .ClanTag = profile.allianceTag,
                           .HideScore = hideScore && !isIn(board.friends, *row),
                           .SeasonPass = PlayerProfileData::HasSeasonPass(row->extras),
                           .UserName = row->userName,
                           .ClanId = row->IsClanBased ? row->clanId : "",
                           .CustomData = row->customData,
                           .IsBot = row->bIsBot,
                           .IsFriend = isIn(board.friends, *row),
                           .IsElsewhere = !isIn(shown, *row) && row != own});
    }
    return players;
}

void PanelPopupLeaderboardObject::EnablePlayer(const LeaderboardPlayer& player) {
    static constexpr std::pair<const char*, const char*> podium[] = {
        {"ButtonFirst", "FirstRim"}, {"ButtonSecond", "SecondRim"}, {"ButtonThird", "ThirdRim"}};
    Object().SetActive(true);
    _player = player;
    const char *row = player.Player ? "ButtonBlue" : "ButtonMetalBlack", *ink = "white";
    labelRank->SetColor(Color::White);
    if (player.Rank >= 1 && player.Rank <= 3) {
        row = podium[player.Rank - 1].first;
        if (player.Player) ink = "gold";
        labelRank->SetColor(Theme::GetColor(podium[player.Rank - 1].second));
    }
    if (player.HasLeft) ink = "dim";
    if (player.IsLocked) ink = "red";
    spriteBkg->SetSprite(row);
    // True for the row "…"; if the player's own row has no rank, the rank is only unknown.
    const bool isGap = player.Rank < 1 && !player.Player;
    labelRank->SetText(player.Rank > 0 ? NumberText(player.Rank) : isGap ? "" : "-");
    spriteBkg->SetAlpha(isGap ? 0 : 1);
    std::string clan = player.ClanTag.empty() ? "" : UILabel::Plain("[" + player.ClanTag + "]") + " ";
    // Grey letters couldn't be read on the player's own row, which is bright.
    if (!clan.empty() && !player.Player) clan = "[C8C8C8]" + clan + "[-]";
    labelName->SetText(clan + MachineSign::Name(player.Name, player.IsBot));
    labelName->SetColor(Theme::GetColor(ink));
    labelScore->SetText(player.HideScore && !player.Player ? "" : player.Score);
    labelScore->SetColor(Theme::GetColor(player.HasLeft ? "dim" : "white"));
    objSeasonPass->SetActive(player.SeasonPass);
    SetActive(spriteExtra, !player.Extra.empty());
    if (!player.Extra.empty()) spriteExtra->SetSprite(player.Extra);
    hasBoth = player.SeasonPass && !player.Extra.empty();
}

void PanelPopupLeaderboardObject::ToggleBadge(bool seasonPass, float time) {
    TweenAlpha::Begin(objSeasonPass.Get(), time, hasBoth && !seasonPass ? 0 : 1);
    TweenAlpha::Begin(&spriteExtra->Object(), time, hasBoth && seasonPass ? 0 : 1);
}

void PanelPopupLeaderboardObject::OnButton_SeasonPass() {
    PanelTooltipEvents::AttemptShowTooltip(objSeasonPass.Get(), 1, Localize("k_POP_OBJ_SEASON_TOOLTIP"), 32, 312, 0.15f,
                                           1.5f);
}

void PanelPopupLeaderboardObject::OnButton_Profile() {
    if (!_player.ClanId.empty()) {
        auto clan = Make<QV_Clan>();
        clan->id = _player.ClanId, clan->name = _player.Name, clan->customData = _player.CustomData;
        const bool isOwn = clan->id == QV_SignedIn::ClanId();
        PanelPopupAllianceClanInfo::Open(isOwn ? QV_SignedIn::Clan() : clan, "");
    } else if (_player.Player) {
        PanelPopupPlayerProfile::Open();
    } else if (!_player.UserName.empty()) {
        PanelPopupPlayerProfile::Open(_player.UserName);
    }
}

void PanelPopupLeaderboard::Open(const std::string& title, const std::vector<LeaderboardPlayer>& players,
                                 const std::string& note) {
    auto& popup = PopupManager::Open<PanelPopupLeaderboard>();
    popup.note_ = note;
    popup.ShowPopup(title, players);
}

void PanelPopupLeaderboard::Open(Ptr<EventData> event, const QV_GameScores& board, bool hidesPoints) {
    auto& popup = PopupManager::Open<PanelPopupLeaderboard>();
    popup.ShowPopup(event->league->name, LeaderboardPlayer::RowsOf(board, hidesPoints));
    EventData::OnScoreUpdatedEvent.Add(&popup, [&popup, id = board.id, hidesPoints](auto&, const QV_GameScores& now) {
        if (now.id == id) popup.Follow(LeaderboardPlayer::RowsOf(now, hidesPoints));
    });
    popup.Watch([event, id = board.id] { EventManager::Instance->GetLeaderboards(*event, id); });
}

void PanelPopupLeaderboard::CompleteEnablePanel() {
    PopUpBase::CompleteEnablePanel();
    if (ask_) RestartRoutine("DelayedWatch", DelayedWatch());
}

Routine PanelPopupLeaderboard::DelayedWatch() {
    for (;;) {
        co_await Seconds(4);
        ask_();
    }
}

void PanelPopupLeaderboard::ShowPopup(const std::string& title, const std::vector<LeaderboardPlayer>& players) {
    labelTitle->SetText(title);
    players_ = players, showsFriends_ = false;
    // More than one, because the player counts as a friend, too.
    auto hasFriends = std::ranges::count(players, true, &LeaderboardPlayer::IsFriend) > 1;
    if (buttonFriends) buttonFriends->Object().SetActive(hasFriends);
    ShowRows();
    ShowFromTop();
}
void PanelPopupLeaderboard::OnButton_Friends() {
    showsFriends_ = !showsFriends_;
    ShowRows();
    ShowFromTop();
}
void PanelPopupLeaderboard::Follow(const std::vector<LeaderboardPlayer>& players) {
    bool isFirst = count_ == 0;
    players_ = players;
    ShowRows();
    if (isFirst) ShowFromTop();
}
void PanelPopupLeaderboard::ShowFromTop() {
    panelPlayers->ResetPosition();
    top_ = panelPlayers->Panel().Place().y;
}

// The player's row is shown even if it is far below the best. A row with "…" stands for those left out between.
static void MarkGap(std::vector<LeaderboardPlayer>& players) {
    for (std::size_t i = 1; i < players.size(); ++i)
        if (players[i].Rank > int(i) + 1)
            return void(players.insert(players.begin() + std::ptrdiff_t(i), {.Name = "…"}));
}

void PanelPopupLeaderboard::ShowRows() {
    std::vector<LeaderboardPlayer> players = players_;
    std::erase_if(players, [this](auto& row) { return showsFriends_ ? !row.IsFriend : row.IsElsewhere; });
    if (!showsFriends_) MarkGap(players);
    if (labelFriends) labelFriends->SetText(Localize(showsFriends_ ? "k_UI_BOARD_ALL" : "k_FRIENDS"));
    objEmpty->SetActive(players.empty());
    bool hidesPoints = std::ranges::any_of(players, &LeaderboardPlayer::HideScore);
    if (labelNote) labelNote->SetText(hidesPoints ? Localize("k_UI_BOARD_SECRET") : note_);
    for (std::size_t i = 0; i < players.size(); ++i) {
        if (i == leaderboardObjects.size() && !AddTile(leaderboardObjects, RowResource(), *gridPlayers)) break;
        leaderboardObjects[i]->EnablePlayer(players[i]);
        leaderboardObjects[i]->ToggleBadge(showsPass_, 0);
    }
    for (std::size_t i = players.size(); i < leaderboardObjects.size(); ++i)
        leaderboardObjects[i]->Object().SetActive(false);
    count_ = players.size();
    auto own = std::ranges::find(players, true, &LeaderboardPlayer::Player);
    playerIndex = std::size_t(own - players.begin());
    const bool isLong = players.size() > 4;
    buttonPlayer->SetActive(isLong && own != players.end());
    buttonTop->SetActive(isLong);
    gridPlayers->Reposition();
    // A running routine goes on, so that updates don't disturb the change between two badges.
    if (!IsRoutineRunning("DelayedUpdateLeaderboard"))
        StartRoutine("DelayedUpdateLeaderboard", DelayedUpdateLeaderboard());
}

Routine PanelPopupLeaderboard::DelayedUpdateLeaderboard() {
    for (;; showsPass_ = !showsPass_) {
        for (auto& row : leaderboardObjects) row->ToggleBadge(showsPass_, 0.5f);
        co_await Seconds(TIME_TOGGLE);
    }
}

// Scrolls to a row. For the first four rows, it scrolls to the top of the list.
void PanelPopupLeaderboard::ScrollTo(std::size_t row) {
    constexpr float Above = 128;
    if (InTransition() || count_ < 2) return;
    row = std::min(row, count_ - 1);
    const float height = gridPlayers->cellHeight,
                room = std::max(0.0f, height * float(count_) - panelPlayers->Panel().Height()),
                place = row < 4 ? 0 : std::clamp(height * float(row) - Above, 0.0f, room);
    panelPlayers->StopMomentum();
    UISpring::Begin(*panelPlayers, {panelPlayers->Panel().Place().x, top_ + place}, 8);
    UISounds::Play("Toggle");  // the row may have been in sight before, so a sound and a pulse answer the press
    SceneObject& found = leaderboardObjects[row]->Object();
    found.transform.SetLocalScale(glm::vec3(1.04f));
    TweenScale::Begin(&found, 0.3f, 1);
}
