#include "app/Menu.h"

#include "app/GameManager.h"
#include "characters/CharMasterCollection.h"
#include "core/Globals.h"
#include "engine/base/Log.h"
#include "engine/widgets/Layout.h"
#include "fight/match/ArenaScenes.h"
#include "fight/match/FightSetup.h"
#include "fight/match/InitBaseGame.h"
#include "fight/tag/ZELTTagManager.h"

LAYOUT_CLASS(Menu);

namespace {

// The first of that name, at its lowest rarity.
std::vector<Ptr<CharacterDetails>> TeamOf(const std::string& robot) {
    auto name = ParseEnum(robot, eCharacterNames::None);
    return {CharMasterCollection::Instance().GetCharacterOfLowestRarity(name, true, false)};
}
// Only this fight is the test's.
void EndTest(AnimationController*, AnimationController*, bool) { FightSetup::Set(nullptr); }
int After(int index, const std::vector<std::string>& list) { return list.empty() ? 0 : (index + 1) % int(list.size()); }

}  // namespace

void Menu::Setup() {
    for (eCharacterNames name : engine::EnumValues<eCharacterNames>())
        if (CharMasterCollection::Instance().GetCharacterOfLowestRarity(name, false, false))
            robots.emplace_back(NameOf(name));
    for (eArenaType arena : engine::EnumValues<eArenaType>())
        if (arena >= eArenaType::CAVE && arena < eArenaType::MAX)
            arenalist.emplace_back(ArenaScenes::NameOf(ArenaScenes::SceneOf(arena)));
    onPlayerRobotSelect(1), onOpponentRobotSelect(2), onArenaSelected(1);
}

void Menu::onPlayerRobotSelect(int index) {
    player_ = index;
    Globals::Testing_PlayerRobotName = robots.at(std::size_t(index));
    _PlayerRobotList->SetText(Globals::Testing_PlayerRobotName);
}
void Menu::onOpponentRobotSelect(int index) {
    opponent_ = index;
    Globals::Testing_OpponentRobotName = robots.at(std::size_t(index));
    _OpponentRobotList->SetText(Globals::Testing_OpponentRobotName);
}
void Menu::onArenaSelected(int index) {
    arena_ = index;
    Globals::NextLeveltoLoad = arenalist.at(std::size_t(index));
    _arenaList->SetText(Globals::NextLeveltoLoad);
}

void Menu::OnButton_Player() { onPlayerRobotSelect(After(player_, robots)); }
void Menu::OnButton_Opponent() { onOpponentRobotSelect(After(opponent_, robots)); }
void Menu::OnButton_Arena() { onArenaSelected(After(arena_, arenalist)); }
void Menu::OnButton_Fight() { Fight(); }

void Menu::Fight() {
    FightSetup setup;
    setup.arena = eArenaType(arena_);
    FightSetup::Set(&setup);
    InitBaseGame::OnGameEnds.Remove(EndTest), InitBaseGame::OnGameEnds.Add(EndTest);
    ZELTTagManager& teams = ZELTTagManager::Current();
    teams.InitPlayerTagTeam(TeamOf(Globals::Testing_PlayerRobotName));
    teams.InitOpponentTagTeam(TeamOf(Globals::Testing_OpponentRobotName));
    if (GameManager::Instance) GameManager::Instance->AttemptChangeState(eGameState::GAME);
}
