#include "screens/developers/Menu.h"

#include "config/GameVariables.h"
#include "core/CharacterTypes.h"
#include "engine/base/Log.h"
#include "engine/widgets/Layout.h"
#include "fight/fighter/Contender.h"
#include "fight/match/ArenaScenes.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "hub/GameManager.h"
#include "player/AccountLevel.h"
#include "robots/CharMasterCollection.h"
#include "ui/events/UIManagerEvents.h"

LAYOUT_CLASS(Menu);

namespace {

// The robot of that name, at its lowest rarity.
Ptr<CharacterDetails> RobotOf(const std::string& name) {
    return CharMasterCollection::Instance().GetCharacterOfLowestRarity(ParseEnum(name, eCharacterNames::None), true,
                                                                       false);
}
int After(std::size_t index, const std::vector<std::string>& list) { return int((index + 1) % list.size()); }

}  // namespace

void Menu::Setup() {
    for (eCharacterNames name : engine::EnumValues<eCharacterNames>())
        if (CharMasterCollection::Instance().GetCharacterOfLowestRarity(name, false, false))
            robots.emplace_back(NameOf(name));
    arenalist = ArenaScenes::Names();
    onPlayerRobotSelect(1), onOpponentRobotSelect(2), onArenaSelected(1);
}

void Menu::onPlayerRobotSelect(int index) {
    Log::Debug("TestFight", "player's robot {}", index);
    _PlayerRobotList->SetText(robots.at(player_ = std::size_t(index)));
}
void Menu::onOpponentRobotSelect(int index) {
    Log::Debug("TestFight", "opponent's robot {}", index);
    _OpponentRobotList->SetText(robots.at(opponent_ = std::size_t(index)));
}
void Menu::onArenaSelected(int index) {
    Log::Debug("TestFight", "arena {}", index);
    _arenaList->SetText(arenalist.at(arena_ = std::size_t(index)));
}

void Menu::OnButton_Player() { onPlayerRobotSelect(After(player_, robots)); }
void Menu::OnButton_Opponent() { onOpponentRobotSelect(After(opponent_, robots)); }
void Menu::OnButton_Arena() { onArenaSelected(After(arena_, arenalist)); }
void Menu::OnButton_Fight() { Fight(); }
void Menu::OnButton_Back() {
    UIManagerEvents::OnLoadLevelEvent("_Menu");
    engine::Destroy(&Object());  // removes this page itself, because widgets stay when their scene ends
}

void Menu::Fight() {
    FightSetup setup;
    setup.arena = eArenaType(arena_);
    const Ptr<CharacterDetails> own = RobotOf(robots[player_]), other = RobotOf(robots[opponent_]);
    const std::vector<Ptr<Contender>> mine{Contender::Against(own, *other)}, theirs{Contender::Against(other, *own)};
    AIDifficulty rating{.mode = eGameMode::STORY_MODE};
    rating.SetRobots(*mine[0], *theirs[0]);
    rating.playerLevel = setup.playerLevel = AccountLevel::OfPlayer();
    setup.aiDifficulty = rating.Rated(GameVariables::Instance().StoryModeConfig.AIConfig, 50);
    ::Fight::Prepare(setup, mine, theirs);
    if (GameManager::Instance) GameManager::Instance->AttemptChangeState(eGameState::GAME);
    engine::Destroy(&Object());
}
