#include "fight/match/HeadlessFight.h"

#include "core/CharacterTypes.h"
#include "engine/base/Random.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"
#include "fight/events/PanelGameZeltQTEEvents.h"
#include "fight/fighter/ActionButton.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/QTEventManager.h"
#include "fight/fighter/UserInputController.h"
#include "fight/fighter/UserMovementController.h"
#include "fight/match/ArenaScenes.h"
#include "fight/match/Fight.h"
#include "fight/match/FightScenes.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/InitBaseGame.h"
#include "fight/match/ZELTLevelManager.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "robots/CharMasterCollection.h"

class ScriptedStick : public UserMovementController {
public:
    ANALOG_STATE GetAnalogState() override { return now.stick; }
    bool GetDown() override { return now.stick != ANALOG_STATE::NULL_; }
    void UpdateCustom() override { last = now.stick; }
    bool StateChange() override { return now.stick != last; }
    bool GetDoubleTap() override { return now.dash; }
    ANALOG_STATE GetDoubleTapState() override { return now.stick; }

    void Created() override {
        for (Ref<ActionButton>* button : {&light, &heavy, &block, &special}) {
            *button = SceneObject::New("Button", &Object())->Add<ActionButton>();
            (*button)->SetControlIsEnabled(true);
        }
    }
    void Press(const FightControls& controls) {
        now = controls;
        Press(*light, now.light);
        Press(*heavy, now.heavy);
        Press(*special, now.special);
        if (now.block != block->GetDown()) Press(*block, now.block);
    }

    FightControls now;
    ANALOG_STATE last = ANALOG_STATE::NULL_;
    Ref<ActionButton> light, heavy, block, special;

private:
    static void Press(ActionButton& button, bool down) {
        if (down) button.OnButtonPress();
        else button.OnButtionRelease();
    }
};

HeadlessFight::HeadlessFight(const Team& player, const Team& opponent, const FightSetup& setup, Hands hands)
    : HeadlessFight(Contender::Alone(player), Contender::Alone(opponent), setup, std::move(hands)) {}

HeadlessFight::HeadlessFight(const Contenders& player, const Contenders& opponent, const FightSetup& setup, Hands hands)
    : hands_(std::move(hands)) {
    GameStateMachine::Reset();
    FightSetup full = setup;
    full.IsAIvsAIModeEnabled = !hands_;
    Fight::Prepare(full, player, opponent);
    UIManagerEvents::OnGameUITransitionEvent.Add(this, &HeadlessFight::OnScreen);
    PanelGameZeltQTEEvents::OnStartRipOffQteEvent.Add(this, &HeadlessFight::OnRipOff);
    Scenes::Load(FightScenes::Fight);
    engine::Frame();
    ZELTLevelManager::Instance()->AttemptStartGame();
    if (hands_) stick_ = SceneObject::New("Controls")->Add<ScriptedStick>();
}

Ptr<CharacterDetails> HeadlessFight::Robot(float health, float damage) {
    auto robot = Make<CharacterDetails>();
    robot->m_eNames = eCharacterNames::Gravecaller;
    robot->m_commonDeckKey = "Deck_Common";
    robot->m_currentDeckKey = "Deck_Gravecaller";
    robot->m_Health = health, robot->m_Damage = damage, robot->m_BlockPrevent = 0.5f;
    robot->m_hasAbilities = false;
    robot->m_eSpecialUnlockLevel = eSP_LEVEL::LEVEL_3;
    return robot;
}

Ptr<CharacterDetails> HeadlessFight::RobotLike(std::string_view prefab, float health, float damage) {
    auto robot = Robot(health, damage);
    const auto& known = CharMasterCollection::Instance().m_CharCollection;
    if (auto at = std::ranges::find(known, prefab, &CharacterDetails::m_prefabName); at != known.end())
        static_cast<CharacterDefinition&>(*robot) = **at;
    return robot;
}

HeadlessFight::~HeadlessFight() {
    Scenes::Unload(ArenaScenes::NameOf(Fight::Current().setup.arena));
    Scenes::Unload(FightScenes::Fight);
    Fight::Current().stage = Fight::Stage::Prepared;
}

bool HeadlessFight::Run(float limitSeconds) {
    for (int left = int(limitSeconds / Time::FrameSeconds); left > 0; --left)
        if (!Step()) return true;
    return false;
}

bool HeadlessFight::Step() {
    if (hands_ && Fight::Current().IsInRing()) Steer();
    // If the AI plays both sides, nobody reacts to quick-time events for the player's side. So this does, or that side
    // would be weaker.
    if (!hands_ && QTEventManager::IsActive() && Random::Game.Chance(0.05f)) QTEventManager::DoAsAsked();
    engine::Frame();
    if (GameStateMachine::State == ZELTGameState::Fight_With_AI || GameStateMachine::State == ZELTGameState::Special)
        seconds_ += Time::Delta();
    if (wait_ > 0 && (wait_ -= Time::FrameSeconds) <= 0) {
        if (ripOffDue_) OnRipOff();
        else StartNextRound();
    }
    if (onStep) onStep();
    return !hasEnded_;
}

void HeadlessFight::Steer() {
    ZELTTagManager& teams = Fight::Current().teams;
    ZELTTagPlayer& robot = *teams.PlayerTagTeam()->GetActiveTagPlayer();
    UserInputController& input = *robot.InputContoller();
    if (input.Analog != stick_.Get()) {
        input.Analog = stick_.Get();
        input.leftPunch = stick_->light, input.rightPunch = stick_->heavy;
        input.block = stick_->block, input.special = stick_->special;
    }
    FightControls controls = hands_(*robot.ControlScript());
    stick_->Press(controls);
    if (controls.tap) QTEventManager::DoAsAsked();
    int next = teams.GetNextPlayerIndex();
    if (controls.tag && teams.CanTagNow(eRobotType::USER_ROBOT, next))
        teams.SwapRobot(eRobotType::USER_ROBOT, next, CharacterState::GetOut);
}

void HeadlessFight::OnScreen(UIManagerEvents::GameState state) {
    if (state == UIManagerEvents::GameState::ROUNDEND) wait_ = 0.5f;
    if (state != UIManagerEvents::GameState::RESULTS) return;
    hasEnded_ = true;
    playerWon_ = Fight::Current().hasPlayerWon;
}

// Two seconds after the quick-time event has begun, a random draw decides whether the player succeeds.
void HeadlessFight::OnRipOff() {
    ripOffDue_ = !ripOffDue_;
    if (ripOffDue_) {
        wait_ = 2;
        return;
    }
    AnimationController& robot = *Fight::Current().teams.GetActivePlayerControlScript();
    if (Random::Game.Chance(ripOffSkill)) robot.ending.PerformRipOffOnQTESuccess(true);
    else robot.ending.PerformWinOnRipOffQTEFail();
}

void HeadlessFight::StartNextRound() {
    ++rounds_;
    InitBaseGame::Instance()->RestartRound(false);
}
