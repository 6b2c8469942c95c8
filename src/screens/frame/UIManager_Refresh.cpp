#include "alliance/economy/AllianceBoostManager.h"
#include "config/GameSwitches.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "config/services/QVTickerSystem.h"
#include "core/GachaTypes.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "core/SaveChanges.h"
#include "engine/base/Json.h"
#include "engine/scene/Time.h"
#include "online/frontend/MachineSign.h"
#include "online/frontend/PlayerNames.h"
#include "online/service/KeptCalls.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/PlayerTeamSystem.h"
#include "player/TutorialProgressionData.h"
#include "player/items/BeltBonus.h"
#include "player/items/ItemInventory.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/StashInventory.h"
#include "progression/MapPosition.h"
#include "progression/NightlyRepair.h"
#include "progression/PlayerProgressionData.h"
#include "progression/quests/QuestSystemManager.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/frame/UIManager.h"
#include "screens/home/PanelPopupLevelUp.h"
#include "screens/story/PanelPopupModeUnlocked.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/ScreenOrder.h"

Routine UIManager::DelayedUpdateDropDown() {
    while (!InitializationComplete) co_await NextFrame();
    while (_state == UIState::MENU) {
        PanelNotificationEvents::ShowPendingNotifications();
        co_await Seconds(1);
    }
}

Routine UIManager::DelayedUpdateEnergy() {
    for (;;) {
        PlayerData& player = *PlayerData::Instance;
        player.m_PlayerModeEnergy->UpdateEnergyLevel();
        player.UpdatePvPCooldowns();
        NightlyRepair::Update();
        player.m_PlayerTeamSystem->UpdateTeamSystemTimer();
        co_await Seconds(1);
    }
}

bool UIManager::IsAtRest() const {
    return NavigationActive() || _stateMenu == MenuState::SOCIAL || _stateMenu == MenuState::OBJECTIVES;
}

bool UIManager::IsOnResults() {
    return _state == UIState::GAME ? _stateGame == GameState::RESULTS : _stateMenu == MenuState::RESULTS;
}

// Shows new rewards and new levels as soon as the player is doing nothing else.
Routine UIManager::DelayedUpdateQuests() {
    for (;;) {
        QuestSystemManager::Instance->UpdateQuestTasksTimers();
        bool isQuiet = _state == UIState::MENU && IsAtRest() && MayShow(eLayer::NEWS);
        bool isDue = RewardAnalyser::IsCached(eGameMode::QUEST) ||
                     (_stateMenu == MenuState::HOME && RewardAnalyser::IsCached(eGameMode::MAX));
        if (isQuiet && !PanelPopupLevelUp::ShowLevelUp({}) && !PanelPopupModeUnlocked::ShowModeUnlocked({}) &&
            (!isDue || !RewardAnalyser::DisplayCachedRewards(eGameMode::QUEST, {})) && !RewardAnalyser::IsCached())
            RewardAnalyser::DisplayOverdriveRewards({});
        co_await Seconds(1);
    }
}

// Tells the player of champion belts whose time is over, also if it ended while the game was closed.
static void TellEndedBelts() {
    BeltBonusList& belts = *PlayerData::Instance->m_activeBeltBonusList;
    const GameVariables& rules = GameVariables::Instance();
    int longest = std::max(rules.StoryModeBeltBonusConfig.ActiveDuration, rules.PvEBeltBonusConfig.ActiveDuration);
    if (belts.LastAtMost(longest)) SaveChanges::Changed(SaveChanges::MY_PLAYER);
    const std::vector<BeltBonus> ended = belts.JustEnded();
    if (ended.empty()) return;
    for (const BeltBonus& belt : ended)
        if (belt.ForgetTold())
            PanelNotificationEvents::AddMessage("Belt", belt.GetBeltEnd(), 4, PanelNotificationEvents::AboutPlayer);
    PlayerInventory::OnBoostsChangedEvent();
}

Routine UIManager::DelayedUpdateInventory() {
    constexpr float often = 0.75f, seldom = 2.5f;
    float boosts = 0, stash = 0, season = 0;
    for (;;) {
        PlayerInventory& inventory = *PlayerData::Instance->m_PlayerInventory;
        if ((stash -= Time::UnscaledDelta()) <= 0) {
            inventory.m_StashInventory->UpdateStashItems();
            stash = _stateMenu == MenuState::LOOT ? often : seldom;
        }
        if ((boosts -= Time::UnscaledDelta()) <= 0) {
            inventory.m_ItemsInventory->UpdateTimers();
            AllianceBoostManager::Instance->Update();
            KeptCalls::Own().Update();
            TellEndedBelts();
            boosts = often;
        }
        if ((season -= Time::UnscaledDelta()) <= 0) {
            inventory.ValidateSeasonPass();
            inventory.ValidateSeasonItems(GameClock::Seconds());
            season = _stateMenu == MenuState::OBJECTIVES ? often : seldom;
        }
        co_await NextFrame();
    }
}

// Announces that another player has found a good robot.
static void AnnounceNews(const std::string& text) {
    const Json news = Json::Parse(text).Or({});
    std::string player = news["PlayerName"].Text();
    auto lootCase = ParseEnum(news["GachaType"].Text(), GachaType::HOURLY);
    auto name = ParseEnum(news["eCharacterNames"].Text(), eCharacterNames::None);
    auto rarity = ParseEnum(news["eRarity"].Text(), eRarity::NONE);
    auto robot = CharMasterCollection::Instance().GetCharacter(name, rarity);
    bool isBot = news["IsBot"].Bool();
    if (player == PlayerNames::GetUserName()) return;     // this player, on another machine
    if (player == Localize("k_POP_LOGIN_GUEST")) return;  // may be this player before choosing a name
    if (news.Size() != 4u + isBot || player.empty() || lootCase == GachaType::HOURLY || !IsDefined(lootCase) || !robot)
        return;
    PanelNotificationEvents::AddAnnouncement(MachineSign::Name(player, isBot), std::string(NameOf(lootCase)),
                                             robot->GetNameDisplay(), rarity, robot->GetCharacterTexture());
}

Routine UIManager::DelayedShowAnnouncement() {
    // Waits before the first announcement, because its banner would cover the player's level just when a fight has
    // changed it.
    co_await Seconds(15);
    double pause = MapPosition::Mode() == eGameMode::NONE ? 13 : 5;
    for (;;) {
        co_await Seconds(pause);
        QVTickerSystem::RefreshTickerMessagesFromServer();
        co_await Seconds(3);  // gives the service time to answer
        if (PlayerProgressionData::Instance->m_tutorial->GetTutorialComplete(eTutorial::UPGRADE_1))
            QVTickerSystem::GetTickerMessage(&AnnounceNews);
        pause = std::max(1, GameSwitches::Now().m_tickerDuration);
    }
}
