#include "analytics/PlayerState.h"
#include "config/GameSwitches.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "config/PluginsManager.h"
#include "core/GameClock.h"
#include "core/GameVersion.h"
#include "core/ItemCategory.h"
#include "core/LaunchEvents.h"
#include "engine/base/Dates.h"
#include "engine/scene/Time.h"
#include "hub/AsyncGameManager.h"
#include "hub/AsyncLoginHandler.h"
#include "hub/GameManager.h"
#include "hub/LocalPushNotificationManager.h"
#include "hub/RateUsManager.h"
#include "online/backend/OBManager.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/frontend/AsyncSocialLogin.h"
#include "online/frontend/RegexCheck.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_Player.h"
#include "online/service/AsyncErrorHandler.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "platform/internet/Online.h"
#include "platform/manager/QVPluginsCPPManager.h"
#include "platform/native/DeviceInfoManager.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/TeamSystem.h"
#include "player/items/ItemInventory.h"
#include "player/items/StashInventory.h"
#include "player/items/XpLevels.h"
#include "progression/MapPosition.h"
#include "screens/frame/UIManager.h"
#include "ui/PopUpBase.h"
#include "ui/PopupManager.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/PanelMenuHomeEvents.h"
#include "ui/events/PanelMenuNavigationEvents.h"

namespace QVA {
namespace {

// The switches for reports that the developers can set. Numbers other than 0 and 1 change nothing.
void ReadSwitches() {
    auto read = [](const char* name, bool& blocks, bool otherwise) {
        std::string text = PluginsManager::GetVariableValue(name);
        int number = ParseInt(text, 0);
        if (text.empty()) blocks = otherwise;
        else if (number == 0 || number == 1) blocks = number == 1;
    };
    read("BLOCK_GAMEPLAY_QVA", BlockGameQVA, true);
    read("BLOCK_ALL_QVA", BlockAllQVA, false);
}

const PlayerData& Player() { return *PlayerData::Instance; }

void SendLanguage() {
    Send("Language", {{0, Localization::CurrentLanguage()}, {1, DeviceInfoManager::GetSystemLanguage()}});
}

// Runs before this start is counted, so the save still names the version of the previous start.
void OnFirstLaunchAfterUpdate() {
    if (Player().m_buildVersion.empty() || Player().m_buildVersion == GameVersion) return;
    Send("firstLaunchAfterUpdate", {{0, "firstLaunchAfterUpdate"}});
    SendLanguage();
}

void OnPlayerInfo() {
    const PlayerData& player = Player();
    if (player.m_ownedCharacters.empty()) return;
    float least = 0;
    for (const auto& [key, owned] : player.m_ownedCharacters) least += owned->m_character->m_MinCharRating;
    auto average = [&](eRarity rarity) {
        double sum = 0, count = 0;
        for (const auto& [key, owned] : player.m_ownedCharacters)
            if (owned->m_character->m_characterRarity == rarity) sum += owned->m_character->m_CharRating, ++count;
        return count > 0 ? std::ceil(sum / count) : 0;
    };
    const double ofAll = std::ceil(player.GetTotalRating() / double(player.m_ownedCharacters.size()));
    Send("Player_Info", {{0, player.m_sessionCount},
                         {1, Bars(least, ofAll)},
                         {2, Bars(average(eRarity::STAR_1), average(eRarity::STAR_2), average(eRarity::STAR_3))},
                         {3, Bars(average(eRarity::STAR_4), average(eRarity::HERO))},
                         {4, player.GetTotalTopCharacterRating(5)},
                         {6, Bars(GetXPLevel(), GetXPBalance())},
                         {7, player.m_totalAmountSpent > 0 ? "Paid" : "Non_Paid"}});
}

void OnStashBalance() {
    std::size_t stashed = Player().m_PlayerInventory->m_StashInventory->GetStashList().size();
    SendText("Stash_Balance", fmt::format("{};{}", Player().m_sessionCount + 1, stashed));
}

void OnCharacter_In_Deck() {
    static constexpr eRarity rarities[] = {eRarity::STAR_1, eRarity::STAR_2, eRarity::STAR_3,
                                           eRarity::STAR_4, eRarity::STAR_5, eRarity::HERO};
    Places places({{6, GetXPLevel()}, {7, Player().m_sessionCount + 1}}, Places::Record);
    for (int i = 0; i < 6; ++i) {
        auto count = [&](bool all) {
            return std::ranges::count_if(Player().m_ownedCharacters, [&](auto& entry) {
                const CharacterDetails& robot = *entry.second->m_character;
                return robot.m_characterRarity == rarities[i] && (all || !robot.m_IsMale);
            });
        };
        places.Set(i, count(true)).Set(i + 8, count(false));
    }
    Send("Robot_In_Deck", places);
}

std::string UnlockedDifficulties() {
    int level = Player().m_XpLevels->m_CurrentXpLevel;
    auto word = [level](int needed) { return level < needed ? "Locked" : "Unlocked"; };
    const auto& story = GameVariables::Instance().StoryModeConfig;
    const auto& events = GameVariables::Instance().PvEModeConfig;
    return Bars("STORY_MODE", word(story.MediumLevelRequirement), word(story.HardLevelRequirement)) + "||" +
           Bars("PVE_EVENT", word(events.MediumLevelRequirement), word(events.HardLevelRequirement));
}

void OnSessionStart() {
    const PlayerData& player = Player();
    int cases = 0;
    for (GachaType type : EnumValues<GachaType>())
        cases += player.m_PlayerInventory->m_ItemsInventory->GetGachaQuantity(type);
    auto free = std::ranges::count_if(player.m_ownedCharacters, [](auto& entry) {
        return entry.second->m_character->m_ActiveMode == eGameMode::NONE;
    });
    std::int64_t installed = ParseLong(player.m_intallDate, GameClock::Seconds());
    Send("Session_Start", {{0, player.m_sessionCount},
                           {1, player.m_ownedCharacters.size()},
                           {2, player.m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT)->m_EnergyLevel},
                           {3, UnlockedDifficulties()},
                           {4, fmt::format("Free_{}|Defending PVP_{}|Defending Alliance_0", free,
                                           player.m_teamSystem->m_pvpRivalDefenseTeam.GetNonEmptySlotCount())},
                           {5, cases},
                           {6, GetXPLevel()},
                           {8, DateTime::FromUnixSeconds(installed).Text("MM/dd/yyyy")},
                           {9, player.m_lastSpentIAPDate},
                           {10, GetStoryModeStatus(NameOf(MapPosition::Mode()))}});
}

void OnSessionStartBalances() {
    Places places({{0, GetXPBalance()}}, Places::Record);
    int place = 1;
    auto tell = [&](eCurrency currency) {
        places.Set(place++, Number(currency));
        places.Set(place++, Money::BalanceOf(currency));
    };
    using enum eCurrency;
    for (eCurrency currency : {Gold, Cash, Respect, Mettle, Special, Special2}) tell(currency);
    for (eCurrency currency : Currencies::Newer) tell(currency);
    Send("Session_Start_Balances", places);
}

// Reports the player's loot cases, and the materials for raising robots' ranks.
void OnInventorySnapshot() {
    const PlayerInventory& items = *Player().m_PlayerInventory;
    for (eRankUpMaterialTypes type : EnumValues<eRankUpMaterialTypes>()) {
        Places places{{0, Player().m_sessionCount}, {9, GetXPLevel()}};
        int held = 0;
        for (int tier = 1; tier <= 5; ++tier) {
            int count = items.Count({eItemCategory::CHAR_RANKUP_MATERIAL, tier, type});
            places.Set(tier, count);
            held += count;
        }
        std::string name = ToLower(NameOf(type));
        name[0] = char(std::toupper(name[0]));
        if (held > 0) Send("Inventory_Snapshot_Rank_Up_" + name, places);
    }
    int cases = items.m_ItemsInventory->GetAllGachaClaimStateQuantity(eGachaTabType::ALL);
    if (cases > 0) Send("Inventory_Snapshot_Lootcase", {{0, Player().m_sessionCount}, {1, cases}, {9, GetXPLevel()}});
}

void OnLogIn() {
    bool isSocial = UIManager::StateMenu() == UIManager::MenuState::SOCIAL;
    Send("Login", {{0, isSocial ? Value("Quest") : MapPosition::Mode()},
                   {1, AsyncSocialLogin::IsLinked() ? "FB_Login" : "Custom"},
                   {2, AsyncGameManager::GetUserName()},
                   {9, GetXPStatus()}});
}

std::string NamesOf(const QV_Player& player) {
    return fmt::format("{};{};{};{}", player.userName, player.name, player.login->FB_ID, player.login->FB_Email);
}
std::string Account(const QV_Player& player) {
    return fmt::format("{};{};{}", NamesOf(player), GameClock::Seconds(), DateTime::Now().UnixSeconds());
}
// Notes the account even while reports are switched off, so that later reports belong to the right account.
void OnAccount(const Ptr<QV_Player>& player) { QVPluginsCPPManager::SetOBUserId(player->ob_id); }

void OnServiceChosen() {
    if (std::string host = OBManager::HostURL(); !host.empty()) SendText("SERVER_BASE_URL", host);
}

void OnVersionCompare() {
    if (Player().m_hasUpdatedSources) return;
    SendText("VersionCompare",
             fmt::format("{};{};{};{};{}", GameVersion, QV_SignedIn::userName, GameSwitches::Now().m_SourcesFromVersion,
                         GameSwitches::Now().m_SourcesToVersion, Player().m_prevBuildVersion));
}

const Topic session([] {
    // The switches are read before the save is loaded, because loading may already cause reports.
    LaunchEvents::OnVariablesReady.Add(&Listener(), ReadSwitches);
    QV_AsyncMultiplayer::OnCreateLoginSuccessEvent.Add(&Listener(), OnAccount);
    QV_AsyncMultiplayer::OnLoginSuccessEvent.Add(&Listener(), OnAccount);
    When(LaunchEvents::OnLoaded, [](float seconds) {
        OnFirstLaunchAfterUpdate();
        SendText("GameLoadingQVComplete", NumberText(seconds));
        if (Player().m_buildVersion.empty()) SendLanguage();
        OnPlayerInfo();
        OnStashBalance();
        OnCharacter_In_Deck();
    });
    When(LaunchEvents::OnTermsAccepted, [] { SendText("EULA", "Continue"); });
    When(LaunchEvents::OnSessionBegins, [] {
        float seconds = float(Time::Wall()) - GameManager::Instance->m_intitalLoadingTime;
        SendText("GameLoadingOBComplete", NumberText(seconds));
        OnSessionStart();
    });
    When(QV_ServerLayer::OnServiceChosen, OnServiceChosen);
    When(LaunchEvents::OnSessionBegins, OnSessionStartBalances, true);
    When(LaunchEvents::OnSessionBegins, [] {
        OnInventorySnapshot();
        OnVersionCompare();
        if (const std::string& name = GameVariables::Instance().m_Experiment; !name.empty())
            SendText("Experiment", name);
    });
    When(GameManager::OnSourcesUpdated, [] {
        SendText("Gold_Bal_Init", std::to_string(Player().GoldCredit));
        SendText("Cash_Bal_Init", std::to_string(Player().CashCredit));
    });
    When(PanelMenuHomeEvents::OnFriendshipRewarded, [](bool forFollowing, int gold) {
        Send("Login_Reward", {{0, forFollowing ? "FB_Folow" : "FB_Banner"}, {6, GetXPLevel()}},
             Source(eCurrency::Gold, gold));
    });
    When(PanelMenuNavigationEvents::OnScreenShownEvent, [] {
        if (UIManager::StateMenu() == UIManager::MenuState::INTRO)
            SendText("tap_after_launch", "Tap_To_Continue;" + GetXPLevel());
    });
    When(QV_AsyncMultiplayer::OnCreateLoginSuccessEvent, [](auto&& player) {
        SendText("LOGIN_CREATED", Account(*player));
        SendText("Profile_Selection", "Create_New");
    });
    When(QV_AsyncMultiplayer::OnLoginSuccessEvent, [](auto&& player) {
        SendText("LOGIN_SUCCESSFULL", Account(*player));
        OnLogIn();
    });
    When(QV_AsyncChat::OnChatServerFull, [] { SendText("CHAT_SERVER_FULL", Account(*QV_AsyncMultiplayer::Player())); });
    When(AsyncErrorHandler::OnRequestFailed, [](const std::string& line) { SendText("Error_Log", line); });
    When(QV_AsyncMultiplayer::OnUpdateUserNameSuccessEvent, [](auto&&, const std::string& before, bool) {
        SendText("USERNAME_CHANGED", NamesOf(*QV_AsyncMultiplayer::Player()));
        constexpr auto Signs = RegexPatternType::pattern_alphabet_numbers_some_specials;
        if (RegexCheck::IsInputValidForPattern(before, Signs)) OnLogIn();  // otherwise an invalid name was corrected
    });
    When(AsyncLoginHandler::OnProfileGone, [](const std::string& name, const std::string& nameInSave) {
        if (nameInSave.empty()) SendText("PROFILE_NOT_FOUND", name + ";");
        else SendText("FORCED_SEARCH_PROFILE", fmt::format("{};{};OldProfile", name, nameInSave));
    });
    When(LocalPushNotificationManager::OnNotificationOpened,
         [](auto type) { SendText("Local_Notif", std::to_string(Number(type))); });
    When(MenuEvents::OnPopupOpened, [](const PopUpBase& popup) {
        if (popup.callbackTag == "Offline") SendText("Network_Error", "Network_Disconnected");
    });
    When(MenuEvents::OnPopupAnswered, [](const PopUpBase& popup, PopupButtonClick answer) {
        bool goesOn = popup.callbackTag == "YESNO_ProfileSelect" && answer == PopupButtonClick::RightButtonClick &&
                      Online();  // without a connection the popup stays open
        if (goesOn) SendText("Profile_Selection", "Continue");
        // Reports the lost connection again if it still isn't back, but not during the start of the game.
        const bool isLater = UIManagerEvents::InitializationComplete;
        if (popup.callbackTag == "Offline" && isLater && !Online()) SendText("Network_Error", "Network_Disconnected");
    });
    When(RateUsManager::OnAnswered, [](RateUsAnswer answer) { SendText("RateUS", Value(answer).Text()); });
});

}  // namespace
}  // namespace QVA
