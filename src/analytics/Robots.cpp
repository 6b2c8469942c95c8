#include "analytics/Fights.h"
#include "core/CharacterTypes.h"
#include "core/GachaTypes.h"
#include "core/ItemCategory.h"
#include "core/LaunchEvents.h"
#include "core/ShowTypes.h"
#include "hub/GameManager.h"
#include "player/PlayerData.h"
#include "player/items/EconomyEvents.h"
#include "player/items/ItemInfo.h"
#include "progression/MapPosition.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/frame/UIManager.h"
#include "ui/PopUpBase.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/PanelMenuSquadInfoEvents.h"

namespace QVA {
namespace {

void OnTopHeadLiners() {
    const PlayerData& player = *PlayerData::Instance;
    auto sum = [](const Robots& robots) {
        float rating = 0;
        for (const auto& robot : robots) rating += robot->m_CharRating;
        return rating;
    };
    auto bestOf = [all = player.AllCharacters()](std::size_t count, auto is) {
        Robots robots;
        std::ranges::copy_if(all, std::back_inserter(robots), is);
        robots.resize(std::min(robots.size(), count));
        return robots;
    };
    auto isAny = [](auto&) { return true; };
    auto isMale = [](auto& robot) { return robot->m_IsMale; };
    Robots best = bestOf(5, isAny), ten = bestOf(10, isAny);
    Robots male = bestOf(5, isMale), female = bestOf(5, std::not_fn(isMale));
    Places places({{0, sum(best)},
                   {1, best.size()},
                   {2, sum(male)},
                   {3, male.size()},
                   {4, sum(female)},
                   {5, female.size()},
                   {6, GetXPLevel()},
                   {17, player.GetTotalRating()},
                   {18, player.m_ownedCharacters.size()}},
                  Places::Record);
    for (std::size_t i = 0; i < ten.size(); ++i) places.Set(7 + int(i), GetCharInfoString(ten[i].Get()));
    Send("Top_Headliners", places);
}

void Spread(Places& places, const std::string& text, std::initializer_list<int> at) {
    std::vector<std::string> parts = Split(text, "|");
    for (std::size_t i = 0; i < std::min(parts.size(), at.size()); ++i) places.Set(at.begin()[i], parts[i]);
}

void SetRobot(Places& places, const CharacterDetails& robot) {
    places.Set(15, robot.m_characterRarity).Set(16, robot.m_CharRating).Set(17, robot.m_currentRank);
    places.Set(18, robot.m_currentLevel).Set(19, robot.m_ShowType).Set(20, robot.m_characterColors);
}

std::string WayOfRobot(GachaType emptied) {
    std::string screen = GetCurrentScreen();
    return screen.starts_with("LOOT|GACHA") && emptied != GachaType::MAX ? Bars(screen, emptied) : screen;
}

void On_Character_Added(const CharacterDetails& robot, bool isOwned, GachaType emptied) {
    Places places({{0, robot.m_eNames},
                   {1, isOwned ? "Owned" : "Unowned"},
                   {2, WayOfRobot(emptied)},
                   {3, robot.m_characterColors},
                   {4, robot.m_ShowType},
                   {6, GetXPLevel()},
                   {7, GetXPBalance()}},
                  Places::Record);
    Spread(places, GetModeStatus(Form::Short), {8, 12, 13, 14});
    SetRobot(places, robot);
    Send("Robot_Added", places);
}

void OnHeadLinerUpgrade(const CharacterDetails& robot, const EconomyEvents::Upgrade& upgrade) {
    int used = upgrade.materials;
    if (upgrade.isRank && robot.m_currentRank > 0)  // adds the materials of the rank below the present one
        for (auto& need : robot.RankAt(robot.m_currentRank - 1)->m_rankUpReq) used += need.m_quantity;
    Places places({{0, robot.m_eNames},
                   {1, upgrade.isRank ? "Rank_Up" : "Level_Up"},
                   {2, used},
                   {4, upgrade.isRank ? Value("") : upgrade.experience},
                   {5, upgrade.isRank ? robot.m_currentRank : robot.m_currentLevel},
                   {6, GetXPLevel()},
                   {25, "Sink"}},
                  Places::Record);
    Spread(places, GetSourceScreen(false, Form::Short), {3, 11, 12, 13, 14});
    SetRobot(places, robot);
    Send("Robot_Upgrade", places, Sink(eCurrency::Cash, upgrade.cost));
}

std::string Strength(const CharacterDetails& robot) {
    const RobotStats stats = StatsOf(robot);
    return Bars(int(stats.health), int(stats.damage));
}

void OnHeadliners_Info(const CharacterDetails& robot, const char* section) {
    Send("Robots", {{0, "Robot_Info"},
                    {1, GetCharacterInfo(&robot)},
                    {2, robot.m_ActiveMode},
                    {3, section},
                    {6, GetXPLevel()},
                    {7, Strength(robot)}});
}

void OnHeadliners_MaxUpgradePlayer(const CharacterDetails& robot) {
    Send("Robots", {{0, "Max_Upgrade_Player"}, {1, GetCharacterInfo(&robot)}, {6, GetXPLevel()}, {7, Strength(robot)}});
}

void OnCharacter_Overdrive(const CharacterDetails& robot, const Rewards& rewards) {
    for (const RewardItem& item : rewards) {
        auto currency = eCurrency(item.m_subType1);
        if (!item.IsMoney() || currency > eCurrency::Cash) continue;
        Send("Robot_Overdrive",
             {{0, GetCharacterInfo(&robot)},
              {1, robot.m_OverDriveLevel},
              {6, GetXPLevel()},
              {8, currency},
              {9, GetModeStatus()}},
             Source(currency, item.m_quantity));
    }
    SendRewards("Robot_Overdrive", GetCharacterInfo(&robot), rewards, nullptr, true);
}

void OnCharacter_Overdrive_Item(const CharacterDetails& robot, const ItemInfo& material) {
    const eGameMode mode = MapPosition::Mode();
    const bool isNamed = mode == eGameMode::NONE || mode == eGameMode::PVE_EVENT;
    Send(material.Item == eItemCategory::OVERDRIVE_MATERIAL ? "Robot_Overdrive_Item" : "Robot_Skill",
         {{0, GetCharacterInfo(&robot)},
          {1, robot.m_OverDriveLevel},
          {2, GetItemNames(material.Item, material.Subtype1, material.Subtype2)},
          {6, GetXPLevel()},
          {9, isNamed ? GetModeStatus() : GetModePlace()}});
}

void Outfit_Action(const CharacterDetails& robot, eCharOutFitIDs outfit, bool apply) {
    Send("Outfit_Action", {{0, apply ? "Apply" : "Preview"},
                           {1, outfit},
                           {2, robot.m_eAppliedOutFit},
                           {3, robot.m_eNames},
                           {4, robot.m_characterRarity},
                           {5, robot.m_CharRating},
                           {6, robot.m_currentRank},
                           {7, robot.m_characterColors},
                           {8, robot.m_ShowType}});
}

void On_Player_Level_Achieved(const Rewards& rewards) {
    SendForMoney("Player_Level_Achieved", {{0, GetXPLevel()}, {9, GetModeStatus()}}, rewards);
    SendRewards("Player_Level_Achieved", GetXPLevel(), rewards, nullptr, true);
}

void OnPageOpened(const std::string& popup, const CharacterDetails& robot) {
    if (popup == "PanelPopupSynergy") OnHeadliners_Info(robot, "Synergy");
    if (popup == "PanelPopupAbility") OnHeadliners_Info(robot, "Abilities");
    if (popup == "PanelPopupMoves") OnHeadliners_Info(robot, "Moves");
}

const Topic robots([] {
    When(LaunchEvents::OnSessionBegins, OnTopHeadLiners);
    When(PanelMenuNavigationEvents::OnScreenShownEvent, [] {
        if (UIManager::StateMenu() == UIManager::MenuState::HOME) OnTopHeadLiners();
    });
    static GachaType emptied = GachaType::MAX;
    When(EconomyEvents::OnCaseEmptied, [](GachaType type) { emptied = type; });
    When(EconomyEvents::OnRobotGiven, [](const CharacterDetails& robot, bool isOwned) {
        On_Character_Added(robot, isOwned, emptied);
        OnTopHeadLiners();
    });
    When(EconomyEvents::OnRobotUpgraded, [](const CharacterDetails& robot, const EconomyEvents::Upgrade& upgrade) {
        TellLessonUpgrade(robot, upgrade);
        OnHeadliners_Info(robot, upgrade.isRank ? "RankUp" : "LevelUp");
        OnHeadLinerUpgrade(robot, upgrade);
        if (robot.IsMaxedOut()) OnHeadliners_MaxUpgradePlayer(robot);
        OnTopHeadLiners();
    });
    static SquadInfo shown;
    When(PanelMenuSquadInfoEvents::OnRobotShown, [](const CharacterDetails& robot) {
        shown = robot.Info();  // only when the robot's page is opened, not when the player comes back to it
        if (robot.IsMaxedOut()) OnHeadliners_MaxUpgradePlayer(robot);
    });
    When(MenuEvents::OnPopupOpened, [](const PopUpBase& popup) {
        if (UIManager::StateMenu() != UIManager::MenuState::SQUAD) return;
        auto robot = PlayerData::Instance->GetOwnedCharacterDetails(shown.ID, shown.Rarity);
        if (!robot) robot = CharMasterCollection::Instance().GetCharacter(shown.ID, shown.Rarity);
        if (robot) OnPageOpened(popup.Object().name, *robot);
    });
    When(EconomyEvents::OnRobotDoubled, OnCharacter_Overdrive);
    When(EconomyEvents::OnRobotOverdriven, OnCharacter_Overdrive_Item);
    When(PanelMenuSquadInfoEvents::OnOutfitTried, Outfit_Action);
    When(EconomyEvents::OnLevelReached, On_Player_Level_Achieved);
});

}  // namespace
}  // namespace QVA
