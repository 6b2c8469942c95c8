
#include "config/Localization.h"
#include "core/GameClock.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_Types.h"
#include "online/service/QV_AsyncLeagues.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/ItemInventory.h"
#include "player/items/Rewarder.h"
#include "player/items/StashInventory.h"
#include "player/items/TimedGachaManager.h"
#include "player/items/XpLevels.h"
#include "progression/PlayerProgressionData.h"
#include "progression/daily/QV_DailyReward.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/versus/PvPProgressionData.h"
#include "progression/versus/PvPRivalProgressionData.h"
#include "screens/alliance/AllianceBadges.h"
#include "screens/loot/PanelMenuLootEvents.h"
#include "screens/menu/PanelMenuNavigation.h"
#include "screens/menu/PanelMenuNavigationObject.h"
#include "screens/store/PanelMenuStore.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/widgets/NewsBadge.h"

int PanelMenuNavigation::CountNewRobots() { return int(PlayerData::Instance->m_newOwnedCharacters.size()); }
int PanelMenuNavigation::CountOpenCases() {
    return PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->GetAllGachaClaimStateQuantity(eGachaTabType::ALL);
}

int PanelMenuNavigation::CountNewEvents(eGameMode mode) {
    return int(EventManager::Instance->GetNewEvents(mode).size());
}

// True if the player can fight other players, but hasn't opened that mode yet.
static bool IsVersusNew() {
    return XpLevels::IsModeOpen(eGameMode::PVP_EVENT) &&
           PlayerProgressionData::Instance->m_PvPProgressionData->m_TagModeUnPlayed > 0;
}

int PanelMenuNavigation::CountNews(NavigationState state) {
    switch (state) {
        case NavigationState::SQUAD:
            return NewsBadge::Of(0, CountNewRobots());
        case NavigationState::LOOT:
            return NewsBadge::Of(CountOpenCases(),
                                 PlayerData::Instance->m_PlayerInventory->m_StashInventory->LosesSoon());
        case NavigationState::VERSUS:
            return NewsBadge::Of(
                PvPRivalProgressionData::Current().HasIncome(),
                CountNewEvents(eGameMode::PVP_EVENT) + int(PvPRivalProgressionData::Revenges().size()) + IsVersusNew());
        case NavigationState::EVENTS:
            return NewsBadge::Of(0, CountNewEvents(eGameMode::PVE_EVENT));
        case NavigationState::ALLIANCE:
            return NewsBadge::Of(0, AllianceBadges::All());
        case NavigationState::STORE:
            return PanelMenuStore::GetNavBadge(eStoreDisplay::ALL);
        default:
            return 0;
    }
}

void PanelMenuNavigation::OnRefreshNavigation(NavigationState state) {
    auto index = std::size_t(Number(state));
    if (PlayerData::Instance && index < navObjects.size()) navObjects[index]->SetBadge(CountNews(state));
}

void PanelMenuNavigation::RefreshNavigationObjects() {
    TimedGachaManager::UpdateTimeGacha();
    for (auto state : {NavigationState::SQUAD, NavigationState::VERSUS, NavigationState::EVENTS, NavigationState::LOOT,
                       NavigationState::ALLIANCE, NavigationState::STORE})
        OnRefreshNavigation(state);
}

namespace {

constexpr float SecondsBetweenLooks = 10;

struct DailyRewards : IReward {
    std::string Type() const override { return "k_DUE_DAY"; }
    int Amount() const override { return PlayerData::Instance ? int(QV_DailyReward::Instance().Waiting().size()) : 0; }
    void Update(double) override {  // updates the calendars on every screen, since otherwise only the home page does so
        if (PlayerData::Instance) QV_DailyReward::Instance().Update();
    }
};

// Counts only free cases, which come with time. Other cases are announced by the code that gives them.
struct LootCases : IReward {
    std::string Type() const override { return "k_DUE_CASE"; }
    int Amount() const override { return TimedGachaManager::CountReady(); }
};

}  // namespace

void PanelMenuNavigation::WatchRewards() {
    auto* rewarder = Object().Add<Rewarder>();
    rewarder->rewards.push_back(std::make_unique<DailyRewards>());
    rewarder->rewards.push_back(std::make_unique<LootCases>());
    rewarder->RewardAvaliblity.Add(this, [rewarder](bool available) {
        if (available) rewarder->ClaimAvaliablity();
    });
    rewarder->RewardDelivery.Add(this, [](const Rewarder::Rewards& due) {
        PanelNotificationEvents::AddMessage(due.front()->Type(), Localize(due.front()->Type()), 3, 0);
    });
    rewarder->poller.Add([look = 0]() mutable { return ++look; },
                         [this](int) {
                             RefreshNavigationObjects();
                             PanelMenuLootEvents::OnLootBadgeUpdateEvent(eLootState::GACHA);
                         });
    rewarder->poller.Add([] { return GameClock::Seconds() / 3600; },
                         [](std::int64_t) {  // new events may begin every hour
                             if (QV_SignedIn::IsInitialized())
                                 QV_AsyncLeagues::Instance->Refresh(QV_LeagueStatus::UpComing);
                         });
    auto* timer = Object().Add<Timer>();
    timer->updateRate = SecondsBetweenLooks;
    timer->timePrefsKey = "DueRewardsTime";
}
