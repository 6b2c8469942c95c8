#include "config/GameVariables.h"
#include "core/Arenas.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/events/PanelIngameTutorialEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/RobotCategory.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/tag/ZELTTagManager.h"
#include "hub/GameManager.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeNode.h"
#include "progression/EpisodeProgressionData.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/NodeFight.h"
#include "progression/PlayedFight.h"
#include "progression/PlayedMap.h"
#include "progression/PlayerProgressionData.h"
#include "progression/SeasonData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/tutorial/LessonEvents.h"
#include "robots/CharacterDetails.h"
#include "save/PlayerSaveData.h"
#include "screens/tutorial/TutorialManager.h"
#include "ui/events/FightSoundEvents.h"
#include "ui/settings/ControlText.h"

using State = eTutorialControlState;
using Guide = PanelIngameTutorialEvents;

namespace {

const TUTORIAL_DATA& Settings() { return GameVariables::Instance().TutorialData; }

EpisodeData& EnterNode(int episodeIndex, int nodeIndex, eArenaType arena) {
    StoryModeManager::Instance().m_storyIndex = -1;
    MapPosition& place = MapPosition::Current();
    place.m_currentSeason = StoryModeManager::Instance().GetStory(-1)->GetSeason(0);
    auto episode = place.m_currentSeason->GetEpisode(episodeIndex);
    PlayedMap::Enter(eGameMode::STORY_MODE, episode, *episode->GetNode(0, nodeIndex));
    place.arena = arena;
    auto story = PlayerProgressionData::Instance->GetStoryModeData(-1);
    story->m_currentSeasonIndex = 0;
    story->m_currentEpisodeIndex = episodeIndex;
    story->m_currentDifficultyIndex = 0;
    story->m_currentNodeIndex = nodeIndex;
    return *episode;
}

void OpenDifficulty(int episode) {
    if (auto* difficulty = PlayerProgressionData::Instance->GetStoryModeData(-1)->GetDifficultyData(0, episode, 0))
        if (difficulty->m_status < eStatus::ACTIVE) difficulty->m_status = eStatus::ACTIVE;
}

// Makes the strongest robots the story's team. With `bestFirst` false, the strongest one comes last.
void SetTopRobots(bool bestFirst, int count = 2) {
    PlayerData& player = *PlayerData::Instance;
    std::vector<SquadInfo> squad;
    for (auto& robot : player.GetTopCharacters(count)) squad.push_back(robot->Info());
    if (!bestFirst) std::reverse(squad.begin(), squad.end());
    player.m_teamSystem->m_storyModeTeam.SetCharactersForSlots(eGameMode::STORY_MODE, squad, "");
}

// A guided fight begins with undamaged robots, even if it was lost before.
void FightWithSquad() {
    std::vector<Ptr<CharacterDetails>> robots;
    for (auto& robot : PlayerData::Instance->m_teamSystem->m_storyModeTeam.GetCharacters())
        if (robot) robot->SetCurrentHealth(robot->FullHealth()), robots.push_back(robot);
    PlayedFight::Prepare(robots);
}

void Prompt(const char* key) { Guide::OnSetTutorialTextEvent(ControlText(key), true, true, 0); }
void ClearPrompt(float time = 0) { Guide::OnSetTutorialTextEvent("", true, false, time); }
void SpPrompt(const char* key, float time) { Guide::OnSetSPTutorialTextEvent(ControlText(key), true, true, time); }
void ClearSpPrompt() { Guide::OnSetSPTutorialTextEvent("", true, false, 0); }

AnimationController* OwnRobot() { return Fight::Current().teams.GetActivePlayerControlScript(); }
AnimationController* Opponent() { return Fight::Current().teams.GetActiveOpponentControlScript(); }

// From now on the opponent fights, at the lowest difficulty.
void LetOpponentFight() {
    AnimationController* opponent = Opponent();
    NewAIController* ai = opponent ? opponent->AIHandler() : nullptr;
    if (!ai) return;
    ai->SetDiffculty(0);
    ai->CurrentDifficulty = 0;
    ai->UpdateAIDataOnCheat();
}

// The player's first special move leaves the opponent almost defeated. The damage itself is multiplied, because
// changing the health bar afterwards would be visible.
constexpr float StrengthOfFirstSpecial = 11;
void SetSpecialStrength(float factor) {
    if (AnimationController* opponent = Opponent()) opponent->m_HealthManager->m_ftueMultiplier = factor;
}

bool IsSpecialStronger() { return Opponent() && Opponent()->m_HealthManager->m_ftueMultiplier != 1; }

constexpr CharacterState FirstOfCombo = CharacterState::AggressiveRightPunch;

bool IsInReach(const AnimationController& player, CharacterState attack) {
    return player.robotCategory && player.robotCategory->IsMoveInRange(attack, player.footing.OpponentDistance());
}
bool CanStrike(AnimationController& player, CharacterState attack) {
    return IsInReach(player, attack) && player.footing.IsOpponentSufficientlyAligned() && player.IsReadyToAct();
}

}  // namespace

void TutorialManager::InitGamePlayTutorial_1() {
    _tutorial = eTutorial::GAMEPLAY_1;
    PlayerSaveData::Instance->m_fOverAllGameProgressionCount = 0;
    EnterNode(0, 0, Settings().FTUE_FIGHT1_ARENA);
    OpenDifficulty(0);
    AddCharacterToTeam(Settings().TutorialChar_1, Settings().Tutorial_CharRarity_1, 0);
    Team& team = PlayerData::Instance->m_teamSystem->m_storyModeTeam;
    team.SetTeamEditable(false);
    PlayedFight::Prepare({team.GetCharacterForSlot(0)});
}

void TutorialManager::InitGamePlayTutorial_2() {
    _tutorial = eTutorial::GAMEPLAY_2;
    EpisodeData& episode = EnterNode(1, 0, Settings().FTUE_FIGHT2_ARENA);
    OpenDifficulty(1);
    EpisodeNode* second = Settings().useSurpriseFightFTUE ? episode.m_difficulty.at(0).GetNode(1) : nullptr;
    if (NodeFight* surprise = second ? second->m_nodeFightList.at(0).Get() : nullptr) {
        surprise->m_fightType = eFightType::FIGHT_SURPRISE;
        surprise->m_surpriseID = Settings().SurpriseFightFTUEChar;
        surprise->m_surpriseRarity = Settings().SurpriseFightFTUERarity;
    }
    SetTopRobots(true);
    FightWithSquad();
}

void TutorialManager::InitGameplayTutorial_3() {
    _tutorial = eTutorial::GAMEPLAY_3;
    EnterNode(1, 1, Settings().FTUE_FIGHT3_ARENA);
    SetTopRobots(false);
    FightWithSquad();
    // From the next fight on the strongest robot comes first again, and the team is full.
    SetTopRobots(true, PlayerData::Instance->m_teamSystem->m_storyModeTeam.GetUnlockedSlotCount());
}

Routine TutorialManager::DelayedGameplayTutorial_1() {
    co_await Seconds(0.5);
    tutorialCS = State::DPAD;
    Guide::OnTutorialEnableEvent(true, false, false);
    Guide::OnSetTutorialTextEvent(ControlText("K_TutorialControlState_DPAD"), false, true, -1);
    Guide::OnJoyStickTweenEvent(ANALOG_STATE::RIGHT, true);
    if (AnimationController* player = OwnRobot()) player->battleGauge->MAX_SPLVL_UNLOCKED = eSP_LEVEL::LEVEL_1;
    Fight::Current().m_playerGod = Fight::Current().m_opponentGod = true;
}

void TutorialManager::Update() {
    if (Fight::Current().stage != Fight::Stage::On) return;
    if (_tutorial == eTutorial::GAMEPLAY_1 && OwnRobot()) UpdateGamePlay_1();
    if (_tutorial == eTutorial::GAMEPLAY_2 && OwnRobot()) UpdateGamePlay_2();
    if (AnimationController* opponent = Opponent()) cachedPrevStateOpp = opponent->GetState();
}

void TutorialManager::UpdateGamePlay_1() {
    if (tutorialCS == State::FINISH && IsSpecialStronger() && !OwnRobot()->IsInSpecialMoveSuccess()) {
        SetSpecialStrength(1);
        Prompt("K_TutorialControlState_FINISH");
    }
    if (tutorialCS != State::DPAD || !CanStrike(*OwnRobot(), CharacterState::LeftPunch)) return;
    tutorialCS = State::LPBUTTON;
    Guide::OnJoyStickTweenEvent(ANALOG_STATE::RIGHT, false);
    Prompt("K_TutorialControlState_LPBUTTON");
    PlayLightAttackPrompt("Tap_Light", 1);
}

void TutorialManager::GameControlPlay_1(eTutorialControlState state) {
    LessonEvents::OnMoveDone(state);
    switch (state) {
        case State::LPBUTTON:
            tutorialCS = State::HPBUTTON;
            Prompt("K_TutorialControlState_HPBUTTON");
            return PlayLightAttackPrompt("Tap_Heavy", 1);
        case State::HPBUTTON:
            tutorialCS = State::BLOCKBUTTON;
            Prompt("K_TutorialControlState_BLOCKBUTTON");
            return FightSoundEvents::OnPlayVO("Block_Prompt", 0.5f);
        case State::BLOCKBUTTON:
            tutorialCS = State::FILL_SP1;
            return Prompt("K_TutorialControlState_FILL_SP1");
        case State::FILL_SP1:
            tutorialCS = State::SPBUTTON1_PLAY;
            Guide::OnJoyStickStopEvent(true);
            Prompt("K_TutorialControlState_SPBUTTON1_PLAY");
            return FightSoundEvents::OnPlayVO("Special_Prompt", 1);
        case State::SPBUTTON1_PLAY:
            tutorialCS = State::PERFORMSP1;
            Guide::OnTapPerform.Clear();
            Guide::OnTapPerform.Add(this, &TutorialManager::OnTap);
            ClearPrompt(1);
            // Shown without a delay, because the scene stands still for this text.
            SpPrompt("K_TutorialControlState_PERFORMSP1", -1);
            return CallLater("EnableButton", 1.5f, [] {
                if (tutorialCS == State::PERFORMSP1) Guide::OnTapButtonShowEvent(true);
            });
        case State::PERFORMSP1: {
            OnTap();  // acts as if the button had been pressed, because the player has tapped often enough
            Guide::OnTapButtonShowEvent(false);
            Fight::Current().m_opponentGod = false;
            tutorialCS = State::FINISH;
            Guide::OnJoyStickStopEvent(false);
            if (AnimationController* player = OwnRobot()) player->battleGauge->SetBattleGaugePoints(0);
            // Makes the special move stronger; the next text comes after it.
            return SetSpecialStrength(StrengthOfFirstSpecial);
        }
        case State::FINISH:
            tutorialCS = State::RIP_OFF;
            return ClearPrompt();
        case State::RIP_OFF:
        case State::RIP_START:
            if (tutorialCS != State::RIP_START) SpPrompt("K_TutorialControlState_RIP_OFF", 0);
            Guide::OnRIPOFFTutorialTweenPosEvent(RPOFFPos);
            tutorialCS = State::RIP_START;
            return;
        case State::RIP_FINISH:
            ClearSpPrompt();
            Guide::OnTutorialEnableEvent(false, false, true);
            return LetOpponentFight();
        default:
            return;
    }
}

void TutorialManager::OnTap() {
    if (tutorialCS != State::PERFORMSP1 && tutorialCS != State::PERFORMSP3) return;
    OnSpTutorial();
    ClearSpPrompt();
}

Routine TutorialManager::DelayedGameplayTutorial_2() {
    // If the opponent is damaged, the player has lost this fight before. Then the lesson isn't repeated.
    if (Opponent()->m_HealthManager->FactorHealth() < 1) {
        Guide::OnTutorialEnableEvent(true, false, false);
        co_return GameControlPlay_2(State::COMBO_ATTACK_INFO);
    }
    co_await Seconds(0.5);
    tutorialCS = State::DPAD;
    Fight::Current().m_playerGod = Fight::Current().m_opponentGod = true;
    if (!IsInReach(*OwnRobot(), FirstOfCombo)) {  // if the opponent is in reach already, the player needn't walk
        Guide::OnTutorialEnableEvent(true, false, false);
        Guide::OnSetTutorialTextEvent(ControlText("K_TutorialControlState_DPAD"), false, true, -1);
        Guide::OnJoyStickTweenEvent(ANALOG_STATE::RIGHT, true);
    }
    // If the player hasn't finished the lesson after 40 seconds, the real fight begins.
    co_await Seconds(40);
    if (_tutorial == eTutorial::GAMEPLAY_2 && tutorialCS != State::NONE) GameControlPlay_2(State::COMBO_ATTACK_INFO);
}

// A part of the combo counts when the opponent has recovered from it.
void TutorialManager::UpdateGamePlay_2() {
    auto leaves = [&](CharacterState reaction) {
        return cachedPrevStateOpp == reaction && Opponent() && Opponent()->GetState() != reaction;
    };
    if (tutorialCS == State::DPAD && CanStrike(*OwnRobot(), FirstOfCombo)) {
        tutorialCS = State::COMBO_ATTACK_PLAY_1;
        Guide::OnTutorialEnableEvent(true, false, false);
        Prompt("K_TutorialControlState_COMBO_ATTACK_PLAY_1");
        Fight::Current().m_opponentGod = true;
        OnTutorialControlState(tutorialCS);
    } else if (tutorialCS == State::COMBO_ATTACK_PLAY_1 && leaves(CharacterState::AggressiveRightPunchReaction)) {
        tutorialCS = State::COMBO_ATTACK_PLAY_2;
        Prompt("K_TutorialControlState_COMBO_ATTACK_PLAY_2");
        PlayLightAttackPrompt("Combo_Success_1", 0.01f);
        PlayLightAttackPrompt("Use_TurboAttack", 0.01f);
        OnTutorialControlState(tutorialCS);
    } else if (tutorialCS == State::COMBO_ATTACK_PLAY_2 && leaves(CharacterState::PowerfulTurboReaction)) {
        PlayLightAttackPrompt("Combo_Success_1", 0.01f);
        PlayLightAttackPrompt("Use_Joystick", 0.5f);
        tutorialCS = State::COMBO_ATTACK_INFO;
        Guide::OnJoyStickTweenEvent(ANALOG_STATE::RIGHT, false);
        Prompt("K_TutorialControlState_COMBO_ATTACK_INFO");
    }
}

void TutorialManager::GameControlPlay_2(eTutorialControlState state) {
    if (state != State::COMBO_ATTACK_INFO) return;
    ClearPrompt(-1);
    Guide::OnJoyStickTweenEvent(ANALOG_STATE::RIGHT, false);
    LetOpponentFight();
    Fight::Current().m_playerGod = Fight::Current().m_opponentGod = false;
    OnTutorialControlState(State::COMBO_ATTACK_INFO);
    tutorialCS = State::NONE;
}

// The third guided fight has only one hint. It comes with the first damage, and explains why the robot regains health.
Routine TutorialManager::DelayedGameplayTutorial_3() {
    co_await Until([] { return OwnRobot() && OwnRobot()->m_HealthManager->FactorHealth() < 0.99f; });
    Guide::OnTutorialEnableEvent(true, false, false);
    Guide::OnSetTutorialTextEvent(ControlText("K_TutorialControlState_MENDED"), false, true, -1);
    co_await Seconds(5);
    ClearPrompt(-1);
}
