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
#include "player/items/TimedItems.h"
#include "progression/MapPosition.h"
#include "progression/NightlyRepair.h"
#include "progression/PlayerProgressionData.h"
#include "progression/alliance/economy/AllianceBoostManager.h"
#include "progression/quests/QuestSystemManager.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/frame/UIManager.h"
#include "screens/home/PanelPopupLevelUp.h"
#include "screens/story/PanelPopupModeUnlocked.h"
#include "ui/ScreenOrder.h"
#include "ui/events/PanelNotificationEvents.h"

// The clocks of the player's data. They run while the menu is up; a change of scene stops them. What his guards earn in
// versus needs none: it is counted when somebody looks (SquadIncome::Synchronize).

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

// Quests may arrive after the menu has opened, so it keeps looking. What one brings for a deed in the menu, such as an
// opened case, is shown at the next quiet moment: he still knows what it is for. So is a new level, which gifts bring,
// too. At home he also hears of the rest, such as a milestone that the service has answered for late.
Routine UIManager::DelayedUpdateQuests() {
    for (;;) {
        QuestSystemManager::Instance->UpdateQuestTasksTimers();
        bool isQuiet = _state == UIState::MENU && IsAtRest() && MayShow(eLayer::NEWS);
        bool isDue = RewardAnalyser::IsCached(eGameMode::QUEST) ||
                     (_stateMenu == MenuState::HOME && RewardAnalyser::IsCached(eGameMode::MAX));
        if (isQuiet && !PanelPopupLevelUp::ShowLevelUp({}) && !PanelPopupModeUnlocked::ShowModeUnlocked({}) &&
            (!isDue || !RewardAnalyser::DisplayCachedRewards(eGameMode::QUEST, {})) && !RewardAnalyser::IsCached())
            RewardAnalyser::DisplayOverdriveRewards({});  // what became of a robot among them, once all are told
        co_await Seconds(1);
    }
}

// Their time may have ended while the game was closed, too.
static void GiveBackBelts() {
    BeltBonusList& belts = *PlayerData::Instance->m_activeBeltBonusList;
    const GameVariables& rules = GameVariables::Instance();
    int longest = std::max(rules.StoryModeBeltBonusConfig.ActiveDuration, rules.PvEBeltBonusConfig.ActiveDuration);
    if (belts.LastAtMost(longest)) SaveChanges::Changed(SaveChanges::MY_PLAYER);
    const std::vector<BeltBonus> ended = belts.DropEnded();
    if (ended.empty()) return;
    for (const BeltBonus& belt : ended)
        if (belt.ForgetTold())
            PanelNotificationEvents::AddMessage("Belt", belt.GetBeltEnd(), 4, PanelNotificationEvents::AboutPlayer);
    SaveChanges::Changed(SaveChanges::MY_PLAYER);
    PlayerInventory::OnBoostsChangedEvent();  // prizes are smaller now
}

// Closely watched on the screen that shows it, seldom elsewhere. It goes on while the game's time stands.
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
            GiveBackBelts();
            boosts = often;
        }
        if ((season -= Time::UnscaledDelta()) <= 0) {
            inventory.m_OwnedSeasonPass->ValidateSeasonPass();
            inventory.ValidateSeasonItems(GameClock::Seconds());
            season = _stateMenu == MenuState::OBJECTIVES ? often : seldom;
        }
        co_await NextFrame();
    }
}

// That another player found a good robot. What can't be read is passed over.
static void AnnounceNews(const std::string& text) {
    const Json news = Json::Parse(text).Or({});
    std::string player = news["PlayerName"].Text();
    auto lootCase = ParseEnum(news["GachaType"].Text(), GachaType::HOURLY);
    auto name = ParseEnum(news["eCharacterNames"].Text(), eCharacterNames::None);
    auto rarity = ParseEnum(news["eRarity"].Text(), eRarity::NONE);
    auto robot = CharMasterCollection::Instance().GetCharacter(name, rarity);
    bool isBot = news["IsBot"].Bool();
    if (player == PlayerNames::GetUserName()) return;  // on another machine
    if (news.Size() != 4u + isBot || player.empty() || lootCase == GachaType::HOURLY || !IsDefined(lootCase) || !robot)
        return;
    PanelNotificationEvents::AddAnnouncement(MachineSign::Name(player, isBot), std::string(NameOf(lootCase)),
                                             robot->GetNameDisplay(), rarity, robot->GetCharacterTexture());
}

Routine UIManager::DelayedShowAnnouncement() {
    co_await Seconds(15);  // they cover his name and level, where he first looks for what a fight has brought
    double pause = MapPosition::Mode() == eGameMode::NONE ? 13 : 5;
    for (;;) {
        co_await Seconds(pause);
        QVTickerSystem::RefreshTickerMessagesFromServer();
        co_await Seconds(3);  // what comes now is told now
        // Who still learns has enough to read.
        if (PlayerProgressionData::Instance->m_tutorial->GetTutorialComplete(eTutorial::UPGRADE_1))
            QVTickerSystem::GetTickerMessage(&AnnounceNews);
        pause = std::max(1, GameSwitches::Now().m_tickerDuration);
    }
}
