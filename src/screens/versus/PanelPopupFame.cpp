#include "screens/versus/PanelPopupFame.h"

#include "config/Localization.h"
#include "config/QVCountryUtil.h"
#include "core/PerRun.h"
#include "hub/AsyncGameManager.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_Friends.h"
#include "progression/PlayerProgressionData.h"
#include "progression/versus/PvPProgressionData.h"
#include "progression/versus/PvPStatsData.h"
#include "ui/PopupManager.h"

LAYOUT_CLASS(PanelPopupFame);

// The leaderboards that the service has sent last.
static PerRun<std::map<LeaderBoardCategory, LeaderboardManager::Boards>> boards;

static LeaderboardManager::Player Me() {
    const PvPStatsData& versus = PlayerProgressionData::Instance->m_PvPProgressionData->m_PvPStatsData;
    return {QV_SignedIn::userName, AsyncGameManager::GetUserName(), QVCountryUtil::GetCountryCode(), versus.AllWins()};
}

void PanelPopupFame::TellScore() {
    if (QV_SignedIn::IsInitialized()) LeaderboardManager::PostScore(Me(), {});
}

void PanelPopupFame::Open() {
    auto& popup = PopupManager::Open<PanelPopupFame>();
    popup.ShowBoard();
    LeaderboardManager::PostScore(Me(), {&popup, [&popup](bool) { popup.Ask(); }});
    popup.Watch({&popup, &PanelPopupFame::Ask});
}

void PanelPopupFame::InitializePanel() {
    PopUpBase::InitializePanel();
    toggleCategory->ShowOption(Number(LeaderBoardCategory::COUNTRY), !Me().countryCode.empty());
    toggleType->OnSelect.Add(this, [this](int index) {
        type = LeaderBoardType(index);
        ShowBoard();
    });
    toggleCategory->OnSelect.Add(this, [this](int index) {
        category = LeaderBoardCategory(index);
        ShowBoard();
        Ask();
    });
}

void PanelPopupFame::Ask() {
    std::vector<std::string> friends;
    if (QV_SignedIn::IsInitialized())
        for (auto& each : QV_Friends::Own().friendList)
            if (each->user) friends.push_back(each->userName);
    LeaderboardManager::GetLeaderboardFromServer(Me(), category,
                                                 {this,
                                                  [this, asked = category](const LeaderboardManager::Boards& sent) {
                                                      bool isNew = boards[asked].empty();
                                                      for (auto& [span, rows] : sent) boards[asked][span] = rows;
                                                      if (isNew) ShowBoard();
                                                      else Follow(Rows());
                                                  }},
                                                 friends);
}

void PanelPopupFame::ShowBoard() {
    toggleType->SetActiveIndex(Number(type));
    toggleCategory->SetActiveIndex(Number(category));
    objEmpty->Get<UILabel>()->SetText(Localize(boards[category].empty() ? "k_CONNECT_MISC" : "k_FAME_EMPTY"));
    ShowPopup(Localize("k_FAME_TITLE"), Rows());
}

std::vector<LeaderboardPlayer> PanelPopupFame::Rows() {
    std::vector<LeaderboardPlayer> rows;
    const LeaderboardManager::Boards& sent = boards[category];
    if (!sent.contains(type)) return rows;
    for (const LeaderboardPlayerDetail& row : sent.at(type)) {
        if (row.score < 1) continue;  // players without a win have no rank
        bool isMe = row.id == QV_SignedIn::userName;
        rows.push_back({.Rank = row.rank,
                        .Name = row.name,
                        .Score = FormatText("{0:n0}", row.score),
                        .Player = isMe,
                        .UserName = row.id,
                        .IsBot = row.isBot});
    }
    return rows;
}
