#include "screens/fight/PanelIngameTutorial.h"

#include "core/CharacterTypes.h"
#include "engine/input/Input.h"
#include "engine/scene/Time.h"
#include "engine/widgets/UIRoot.h"
#include "fight/ai/NewAIController.h"
#include "fight/events/PanelGameControlsEvents.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/ActionButton.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/InputBuffer.h"
#include "fight/match/Fight.h"
#include "fight/match/GameStateMachine.h"
#include "fight/tag/ZELTTagManager.h"
#include "screens/fight/JoystickController.h"
#include "screens/frame/MainButton.h"
#include "ui/events/FightEffectEvents.h"
#include "ui/events/TutorialEvents.h"

LAYOUT_CLASS(WidgetTutorialBox);

void WidgetTutorialBox::Reset() {
    m_ISWidgetTurorialEnable = true;
    TweenScale::Begin(&widgetTutorial->Object(), 0, 0);
    if (m_tickSprite) TweenAlpha::Begin(&m_tickSprite->Object(), 0, 0);
}

void WidgetTutorialBox::SetTutorialText(const std::string& str, bool isTween, bool isEnableWidegitTutorial,
                                        float time) {
    m_ISWidgetTurorialEnable = isEnableWidegitTutorial;
    m_tutorialString = str;
    RestartRoutine("ShowText", ShowText(time, isTween));
}

Routine WidgetTutorialBox::ShowText(float time, bool isTween) {
    if (time > 0 && m_ISWidgetTurorialEnable) co_await Seconds(time);
    if (time >= 0 && isTween) co_await TweenTickSprite();
    m_tutorialLabel->SetText(m_tutorialString);
    if (time < 0) TweenWidgetScale();
}

void WidgetTutorialBox::TweenWidgetScale() {
    SceneObject* box = &widgetTutorial->Object();
    if (m_ISWidgetTurorialEnable) {
        TweenScale::Begin(box, 0, 0);
        TweenScale::Begin(box, 0.1f, 1);
    } else {
        TweenScale::Begin(box, 0.05f, 0);
    }
    isTicked = false;
    if (m_tickSprite) TweenAlpha::Begin(&m_tickSprite->Object(), 0, 0);
}

void WidgetTutorialBox::ShowTick() {
    if (!m_tickSprite || std::exchange(isTicked, true)) return;
    SceneObject* tick = &m_tickSprite->Object();
    TweenScale::Begin(tick, 0, 1.6f);
    TweenScale::Begin(tick, TickerTime, 1)->With(Ease::Bounce);
    TweenAlpha::Begin(tick, 0, 0);
    TweenAlpha::Begin(tick, TickerTime / 4, 1);
}

Routine WidgetTutorialBox::TweenTickSprite() {
    if (m_tickSprite && !isTicked) {
        ShowTick();
        co_await Seconds(TickerTime);
    }
    if (m_ISWidgetTurorialEnable) co_await Seconds(2 * TickerTime);
    TweenWidgetScale();
    TutorialEvents::OnTutorialControlState(TutorialEvents::TutorialControlState());
}

void WidgetTutorialBox::WidgetTweenPosition(glm::vec3 pos) {
    TweenPosition::Begin(&widgetTutorial->Object(), TickerTime, pos);
}

LAYOUT_CLASS(PanelIngameTutorial);

namespace {

using Step = eTutorialControlState;

// Least number of seconds for which the text about combos stays, even if the player goes on attacking.
constexpr float InformedTime = 2;

AnimationController* ActiveRobot(bool player) {
    ZELTTagManager& tags = Fight::Current().teams;
    return player ? tags.GetActivePlayerControlScript() : tags.GetActiveOpponentControlScript();
}

}  // namespace

void PanelIngameTutorial::InitializePanel() {
    spriteBackground->SetAlpha(0.75f);
    widgetTutorial->Reset();
    SpWidgetTutorial->Reset();
    m_buttonObj->SetActive(false);
    animInput->SetActive(false);
    OnTutorialEnableEvent.Add(this, &PanelIngameTutorial::OnTutorialEnable);
    OnSetTutorialTextEvent.Add(this, &PanelIngameTutorial::OnSetTutorialText);
    OnSetSPTutorialTextEvent.Add(this, &PanelIngameTutorial::OnSpText);
    OnRIPOFFTutorialTweenPosEvent.Add(this, &PanelIngameTutorial::MoveSpText);
    OnJoyStickTweenEvent.Add(this, &PanelIngameTutorial::OnJoyStickTween);
    OnGetFtueSpBar.Add(this, &PanelIngameTutorial::OnControlFtueSpBar);
    OnGetControlsObjs.Add(this, &PanelIngameTutorial::OnControlsObjs);
    onJoySticEnableEvent.Add(this, &PanelIngameTutorial::onJoySticEnable);
    OnPerformSpecial.Add(this, &PanelIngameTutorial::PerformSpecial);
    PanelGameNotificationEvents::OnLastWordEvent.Add(
        this, [this](const std::string&) { TweenAlpha::Begin(&Object(), 0, 0); });
    PanelGameNotificationEvents::OnUpdateResetEvent.Add(this, [this] { TweenAlpha::Begin(&Object(), 0, 1); });
    PanelGameNotificationEvents::OnSpecialPerform.Add(this, [this](CharacterState, eRobotType, bool begins) {
        UIWidget& box = *widgetTutorial->Get<UIWidget>();
        if (begins) isBehindFilm = box.Alpha() > 0, box.SetAlpha(0);
        else if (std::exchange(isBehindFilm, false)) box.SetAlpha(1);
    });
    OnTapButtonShowEvent.Add(this, [this](bool show) { m_buttonObj->SetActive(show); });
    FightEffectEvents::OnLastBlow.Add(this, [this](auto&&...) {
        for (auto* box : {&widgetTutorial, &SpWidgetTutorial}) (*box)->SetTutorialText("", false, false, -1);
    });
    TutorialEvents::OnTutorialControlState.Add(this, &PanelIngameTutorial::OnControlsTween);
    TutorialEvents::OnSpTutorial.Add(this, [] {
        if (AnimationController* robot = ActiveRobot(true)) robot->specials.TutorialSP();
    });
    glm::vec2 screen = engine::UIRoot::Screen();
    if (screen.x / screen.y < 1.4f) {
        widgetTutorial->transform().SetLocalPosition(widgetTutorial->transform().LocalPosition() -
                                                     glm::vec3(55, 60, 0));
        widgetTutorial->transform().SetLocalScale(glm::vec3(0.72f));
    }
}

void PanelIngameTutorial::OnTutorialEnable(bool enable, bool, bool instant) {
    if (!enable) return Disable(instant);
    if (Active()) return;
    Enable(instant);
    SetActive(spriteBackground, false);
}

void PanelIngameTutorial::OnSetTutorialText(const std::string& text, bool tween, bool box, float seconds) {
    widgetTutorial->Get<UIWidget>()->SetAlpha(1);
    widgetTutorial->SetTutorialText(text, tween, box, seconds);
}
void PanelIngameTutorial::OnSpText(const std::string& text, bool tween, bool box, float seconds) {
    if (box) widgetTutorial->Get<UIWidget>()->SetAlpha(0);
    SpWidgetTutorial->SetTutorialText(text, tween, box, seconds);
}

// Moves the text to a position on the screen, or as near to it as the whole text fits.
void PanelIngameTutorial::MoveSpText(glm::vec3 place) {
    float side = std::max(engine::UIRoot::Screen().x / 2 - 470, 0.0f);
    place.x = std::clamp(place.x, -side, side);
    SpWidgetTutorial->WidgetTweenPosition(SpWidgetTutorial->transform().ToLocal(transform().ToWorld(place)));
}

void PanelIngameTutorial::OnControlsObjs(Ref<SceneObject> root) {
    auto find = [&](const char* name) -> ActionButton* {
        SceneObject* node = root ? root->FindChild(name) : nullptr;
        return node ? node->Get<ActionButton>() : nullptr;
    };
    m_objBlockButton = find("BlockButton"), m_objLPButton = find("LeftPunchButton");
    m_objHPButton = find("RightPunchButton"), m_objSPButton = find("SPButton");
    for (auto* button : {&m_objBlockButton, &m_objLPButton, &m_objHPButton})
        if (*button) (*button)->SetControlIsEnabled(false);
    JoystickController::OnFTUEControlEnableEvent(true);
}

void PanelIngameTutorial::OnControlFtueSpBar(Ref<SceneObject> root) {
    if (!root) return;
    root->SetActive(true);
    m_ftue_bg1 = root->FindChild("_Ftue_Bar1"), m_ftue_bg3 = root->FindChild("_Ftue_Bar3");
    SetActive(m_ftue_bg1, false), SetActive(m_ftue_bg3, false);
}

void PanelIngameTutorial::OnButton() {
    m_buttonObj->SetActive(false);
    OnTapPerform();
    OnTapPerform.Clear();
}

void PanelIngameTutorial::PerformSpecial(Step state) {
    GameStateMachine::SetState(ZELTGameState::Fight_With_AI);
    TutorialEvents::OnTutorialControlButtonClick(state);
    if (AnimationController* robot = ActiveRobot(true); robot && state == Step::SPBUTTON1_PLAY)
        robot->battleGauge->MAX_SPLVL_UNLOCKED = eSP_LEVEL::LEVEL_3;
    SetActive(m_ftue_bg1, false), SetActive(m_ftue_bg3, false);
}

void PanelIngameTutorial::PointHand(std::string_view movement) {
    animInput->SetActive(!movement.empty());
    if (movement.empty()) return;
    glm::vec3 way = movement == "Move_Down" ? glm::vec3(0, -120, 0)
                    : movement == "Move_Up" ? glm::vec3(0, 120, 0)
                                            : glm::vec3(120, 0, 0);
    glm::vec3 start(0);
    if (auto* stick = JoystickController::Instance.Get())
        start = transform().ToLocal(stick->StaticJoyStickObj().transform.Position());
    start += way.x != 0 ? glm::vec3(0, -70, 0) : glm::vec3(52, 0, 0);
    animInput->transform.SetLocalPosition(start);
    TweenPosition::Begin(animInput.Get(), 0.8f, start + way)->With(Ease::InOut, 0, TweenStyle::Loop);
}

void PanelIngameTutorial::OnJoyStickTween(ANALOG_STATE direction, bool tween) {
    if (direction == ANALOG_STATE::RIGHT) PointHand(tween ? "Move_Right" : "");
}

void PanelIngameTutorial::TweenPingPong(ActionButton* button, bool tween) {
    if (!button) return;
    TweenScale::Begin(&button->Object(), 0, 1);
    if (tween) TweenScale::Begin(&button->Object(), 0.3f, 1.2f)->With(Ease::InOut, 0, TweenStyle::PingPong);
}

void PanelIngameTutorial::EnableButtons(bool light, bool heavy) {
    auto enable = [](const Ref<ActionButton>& button, bool on) {
        if (!button) return;
        button->SetControlIsEnabled(on);
        if (on) button->Object().SetActive(true);
    };
    enable(m_objLPButton, light), enable(m_objHPButton, heavy);
}

void PanelIngameTutorial::OnControlsTween(Step state) {
    auto special = [this](bool enable, int level) {
        SetActive(m_objSPButton, true);
        PanelGameControlsEvents::OnSPEnableEvent(enable, level);
    };
    switch (state) {
        case Step::LPBUTTON:
            EnableButtons(true, false);
            return TweenPingPong(m_objLPButton.Get(), true);
        case Step::HPBUTTON:
            EnableButtons(false, true);
            return TweenPingPong(m_objHPButton.Get(), true);
        case Step::BLOCKBUTTON:  // guarding with the joystick works, too, but the lesson shows the button
            EnableButtons(false, false);
            if (m_objBlockButton) m_objBlockButton->SetControlIsEnabled(true);
            return TweenPingPong(m_objBlockButton.Get(), true);
        case Step::FILL_SP1:
        case Step::FILL_SP3:
            EnableButtons(true, true);
            SetActive(state == Step::FILL_SP1 ? m_ftue_bg1 : m_ftue_bg3, true);
            return special(false, -1);
        case Step::SPBUTTON1_PLAY:
        case Step::SPBUTTON3_PLAY:
            EnableButtons(false, false);
            return special(true, state == Step::SPBUTTON1_PLAY ? 0 : 2);
        case Step::RIGHT_DODGE:
            return OnJoyStickTweenEvent(ANALOG_STATE::DOWN, true);
        case Step::COMBO_ATTACK_INFO:
            EnableButtons(true, true);
            if (m_objBlockButton) m_objBlockButton->SetControlIsEnabled(true);
            special(false, -1);
            // Waits a moment, so that the key that has just closed the text doesn't start the special move.
            return CallLater("ChargedByLesson", 0.05f, [] {
                if (AnimationController* robot = ActiveRobot(true))
                    robot->battleGauge->EnableSPButtonAndHUDAnimations();
            });
        case Step::COMBO_ATTACK_PLAY_1:
        case Step::COMBO_ATTACK_PLAY_2:
            EnableButtons(false, true);
            TweenPingPong(m_objHPButton.Get(), true);
            return PointHand(state == Step::COMBO_ATTACK_PLAY_1 ? "Move_Right_Attack" : "Move_Up");
        default:
            return;
    }
}

void PanelIngameTutorial::onJoySticEnable() {
    switch (TutorialEvents::TutorialControlState()) {
        case Step::DPAD:
            return OnJoyStickTweenEvent(ANALOG_STATE::RIGHT, true);
        case Step::COMBO_ATTACK_PLAY_1:
            return PointHand("Move_Right_Attack");
        case Step::COMBO_ATTACK_PLAY_2:
            return PointHand("Move_Up");
        default:
            return;
    }
}

void PanelIngameTutorial::Done(Step state) { TutorialEvents::OnTutorialControlButtonClick(state); }

void PanelIngameTutorial::Update() {
    bool informs = TutorialEvents::TutorialControlState() == Step::COMBO_ATTACK_INFO;
    informedFor = informs ? informedFor + Time::Delta() : 0;
    goesOn = informs && (goesOn || Input::WasAnyPressed());
    if (goesOn && informedFor > InformedTime) return Done(Step::COMBO_ATTACK_INFO);
    if (MainButton::GoOnPressed() && m_buttonObj->IsActiveInScene()) return OnButton();
    OnCheckControlButton();
}

void PanelIngameTutorial::OnCheckControlButton() {
    AnimationController *mine = ActiveRobot(true), *other = ActiveRobot(false);
    if (!mine || !other) return;
    Step step = TutorialEvents::TutorialControlState();
    ANALOG_STATE twice =
        JoystickController::Instance ? JoystickController::Instance->DoubleTapState() : ANALOG_STATE::NULL_;
    if (step == Step::LPBUTTON && mine->IsInLPAttack() && other->IsInAttackReaction()) {
        TweenPingPong(m_objLPButton.Get(), false);
        Done(step);
    } else if (step == Step::HPBUTTON && mine->IsInHPAttack() && other->IsInAttackReaction()) {
        TweenPingPong(m_objHPButton.Get(), false);
        Done(step);
    } else if (step == Step::BLOCKBUTTON) {
        CheckBlockStep();
    } else if ((step == Step::LEFT_DODGE && twice == ANALOG_STATE::UP) ||
               (step == Step::RIGHT_DODGE && twice == ANALOG_STATE::DOWN)) {
        OnJoyStickTweenEvent(twice, false);
        Done(step);
    } else if (step == Step::COMBO_ATTACK_PLAY_1 && other->GetState() == CharacterState::AggressiveRightPunchReaction) {
        PointHand("");
        widgetTutorial->ShowTick();
        Done(step);
    } else if (step == Step::COMBO_ATTACK_PLAY_2 && other->GetState() == CharacterState::PowerfulTurboReaction) {
        TweenPingPong(m_objHPButton.Get(), false);
        EnableButtons(true, true);
        PointHand("");
        widgetTutorial->ShowTick();
        Done(step);
    }
}

// The opponent attacks only while the player holds the guard, and stops when an attack has been guarded.
void PanelIngameTutorial::CheckBlockStep() {
    AnimationController *mine = ActiveRobot(true), *other = ActiveRobot(false);
    auto* stick = JoystickController::Instance.Get();
    NewAIController* ai = other->AIHandler();
    if (!ai) return;
    bool blocked = mine->IsInBlockReaction();
    bool blocks = blocked || mine->IsInBlock() || (stick && stick->JoyStickState() == ANALOG_STATE::DOWN);
    if (blocked || blocks != (ai->GetDifficulty() == 0)) {
        TweenPingPong(m_objBlockButton.Get(), !blocks);
        ai->SetDiffculty(blocks && !blocked ? 0 : 1);
    }
    if (!blocked) return;
    PointHand("");
    Done(Step::BLOCKBUTTON);
    EnableButtons(true, true);
    mine->battleGauge->SetBattleGaugePoints(0);
}
