#include "screens/fight/PanelGameControls.h"

#include "config/Localization.h"
#include "core/CharacterTypes.h"
#include "engine/input/Input.h"
#include "engine/widgets/Theme.h"
#include "fight/ai/NewAIController.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/events/PanelIngameTutorialEvents.h"
#include "fight/fighter/ActionButton.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/CollisionController.h"
#include "fight/fighter/GuidedFight.h"
#include "fight/fighter/UserInputController.h"
#include "fight/match/Fight.h"
#include "fight/match/GameStateMachine.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "ui/events/TutorialEvents.h"
#include "ui/settings/ControlText.h"
#include "ui/settings/PlayerControls.h"

LAYOUT_CLASS(PanelGameControls);

namespace {

constexpr float LevelPoints = 100;  // points of the energy gauge for each level of special moves
// After so many attacks the player knows the keys. Their list is then hidden, because a fallen robot may lie behind it.
constexpr int FirstBlows = 6;
constexpr Color NotNow{0.4f, 0.42f, 0.47f, 1};

constexpr Key Keys[] = {Key::J, Key::K, Key::L, Key::Space};
constexpr Key PadButtons[] = {Key::PadWest, Key::PadNorth, Key::PadShoulderRight, Key::PadSouth};

AnimationController* ActiveRobot() { return Fight::Current().teams.GetActivePlayerControlScript(); }

bool IsGuided(eTutorial step) { return TutorialEvents::Tutorial() == step; }

}  // namespace

void PanelGameControls::InitializePanel() {
    SceneObject* nodes[] = {LeftPunchButton.Get(), RightPunchButton.Get(), BlockButton.Get(), SPButton.Get()};
    for (int i = 0; i < 4; ++i) buttons[std::size_t(i)] = MakeButton(*nodes[i], i);
    // The player may hold the guard key since before the fight, so the guard begins at once.
    buttons[2]->OnKey(PlayerControls::IsHeld(Keys[2]) || PlayerControls::IsHeld(PadButtons[2]));
    Input::OnKey.Add(this, [this](Key key, bool down) { OnKey(int(key), down); });
    OnControlEnableEvent.Add(this, &PanelGameControls::OnControlEnable);
    OnSPEnableEvent.Add(this, &PanelGameControls::OnSPEnable);
    OnSetUiHandlesEvent.Add(this, &PanelGameControls::OnSetUiHandles);
    TutorialEvents::OnTutorialDpadEnableEvent.Add(this, &PanelGameControls::OnTutorialDpadEnable);
    PanelGamePlayerEvents::OnUpdateBattleMeterEvent.Add(this, &PanelGameControls::OnUpdateBattleMeter);
    PanelGamePlayerEvents::OnBattleMeterInitEvent.Add(this, &PanelGameControls::OnBattleMeterInit);
    UITouch::SetMultiple(true);
}

void PanelGameControls::DestroyPanel() { UITouch::SetMultiple(false); }

ActionButton* PanelGameControls::MakeButton(SceneObject& node, int index) {
    auto* button = node.GetOrAdd<ActionButton>();
    button->HotKey = Keys[index];
    button->m_button = node.Get<UIButton>();
    if (button->m_button) button->m_button->sound.clear();
    node.GetOrAdd<UICollider>()->OnPress.Add(button, [button](bool down) {
        if (down) button->OnButtonPress();
        else button->OnButtionRelease();
    });
    return button;
}

void PanelGameControls::OnKey(int key, bool down) {
    Key meant = PlayerControls::Meant(Key(key));
    for (std::size_t i = 0; i < buttons.size(); ++i) {
        if (!buttons[i] || (meant != buttons[i]->HotKey && meant != PadButtons[i])) continue;
        if (down && buttons[i]->HotKey == Key::Space && taps.Takes(isInScene)) continue;
        if (down && i < 2 && !isInScene) ++blows;
        buttons[i]->OnKey(down);
        if (auto* touch = buttons[i]->Get<UICollider>(); touch && buttons[i]->Object().IsActiveInScene())
            if (auto* look = buttons[i]->m_button.Get()) look->ShowPress(down);
    }
}

void PanelGameControls::ShowButtons(bool show) {
    labelBreaks->SetText(ControlText("k_FIGHT_KEY_BREAKS"));
    if (std::exchange(showsButtons, show) == show) return;
    PlaceButtons(m_objAllControl->IsActiveInScene() ? 0.3f : 0);
    OnButtonsShownEvent(show);
}

void PanelGameControls::PlaceButtons(float seconds) {
    // Opacity of the buttons while a fallen opponent, which can't be hit, lies behind them.
    constexpr float SeeThrough = 0.35f;
    for (auto* node : {&LeftPunchButton, &RightPunchButton, &BlockButton})
        TweenAlpha::Begin(node->Get(), seconds, !showsButtons ? 0 : isOtherLying ? SeeThrough : 1);
    TweenAlpha::Begin(SPButton.Get(), seconds, showsButtons && isOtherLying ? SeeThrough : 1);
    TweenAlpha::Begin(objMoves.Get(), seconds, showsButtons || hidesKeys ? 0 : 1);
    if (!posSpecial) posSpecial = SPButton->transform.LocalPosition();
    TweenPosition::Begin(SPButton.Get(), seconds,
                         showsButtons ? *posSpecial : RightPunchButton->transform.LocalPosition());
}

// Whether a special move is available, but would miss, because the opponent is too far away.
static bool WouldMiss(const AnimationController& robot) {
    return TutorialEvents::Tutorial() == eTutorial::NONE && robot.battleGauge &&
           robot.battleGauge->CheckSpecailMoveAvailable() &&
           !robot.footing.IsOpponentInRange(robot.battleGauge->GetSpecialmove());
}

static bool IsSpecialInVain(const AnimationController& robot) {
    const UserInputController* input = robot.m_tagPlayer ? robot.m_tagPlayer->InputContoller() : nullptr;
    return (input && !input->TakesSpecial()) || robot.specials.IsOtherLying() || robot.specials.IsForestalled() ||
           WouldMiss(robot);
}

static bool IsHelpless(const AnimationController& robot) {
    bool isRaising = !CollisionController::CanGuardStop(robot.GetState()) && !robot.MayBeginSoon();
    return robot.m_isInStunAnim || robot.blows.IsOpen() || isRaising;
}

static bool IsGuardBreakable(const AnimationController& robot) {
    const AnimationController* other = robot.Opponent().Get();
    return other && other->AIHandler() && other->AIHandler()->guard.TellsHowToBreak();
}

void PanelGameControls::Update() {
    if (Input::WasAnyPressed()) ShowButtons(!Input::Fingers().empty() || GuidedFight::IsBeginner());
    if (GameStateMachine::State != ZELTGameState::Fight_With_AI) return;
    const AnimationController* robot = ActiveRobot();
    const bool lies = robot && robot->specials.IsOtherLying(), breaks = robot && IsGuardBreakable(*robot);
    const bool isCovered = robot && robot->IsDown();
    const bool hides = isCovered || (blows >= FirstBlows && !breaks);
    const bool lay = std::exchange(isOtherLying, lies), hid = std::exchange(hidesKeys, hides);
    if (lay != lies || hid != hides) PlaceButtons(0.2f);
    constexpr float Dim = 0.45f;
    bool isHelpless = robot && IsHelpless(*robot);
    widgetKeys->SetAlpha(isHelpless ? Dim : 1);
    labelBreaks->SetColor(Theme::GetColor(breaks ? "gold" : "white"));
    bool waits = robot && (isHelpless || IsSpecialInVain(*robot));
    if (std::exchange(isNotNow, waits) != waits) SetSpButtonSprite(spLevel);
    ActionButton& special = *buttons[3];
    if (!special.bPressed || special.ControlIsEnabled()) return;
    special.ResetActionButtonStates();
    if (IsGuided(eTutorial::NONE)) PanelGameNotificationEvents::OnWordEvent(1, Localize("k_INGAME_NO_ENERGY"), false);
}

void PanelGameControls::OnControlEnable(bool enable) {
    isInScene = !enable;
    m_objAllControl->SetActive(enable);
    for (auto& button : buttons) button->SetControlIsEnabled(enable);
    if (enable) PlaceButtons(0);
    buttons[3]->ResetActionButtonStates();  // taps that were meant for the previous special move don't start another
    for (auto& key : objKey) key->SetActive(!Input::HasTouch());
    AnimationController* robot = ActiveRobot();
    if (enable && robot && robot->battleGauge && !robot->battleGauge->IsInSpecial()) OnSPEnableEvent(false, -1);
}

void PanelGameControls::OnSPEnable(bool enable, int level) {
    if (TutorialEvents::TutorialControlState() == eTutorialControlState::COMBO_ATTACK_INFO) {
        enable = false;
        if (AnimationController* robot = ActiveRobot()) level = robot->battleGauge->ReachedLevel();
    }
    SetSpButtonSprite(level + 1);
    ActionButton& special = *buttons[3];
    if (special.ControlIsEnabled() == enable) return;
    special.ResetActionButtonStates();
    special.SetControlIsEnabled(enable);
    if (enable && TutorialEvents::Tutorial() != eTutorial::NONE) OnTutorialSpEnabled();
}

Color PanelGameControls::ColorOf(int level) const {
    return spColor.empty() ? Color::White : spColor[std::size_t(std::clamp(level, 0, int(spColor.size()) - 1))];
}

void PanelGameControls::SetSpButtonSprite(int iSPVal) {
    spLevel = iSPVal;
    std::string name = "button_sp_" + std::to_string(iSPVal >= 1 && iSPVal <= 3 ? iSPVal : 0);
    if (name != _striteName) m_objSpButton->SetSprite(_striteName = name);
    m_objSpButton->SetColor(isNotNow ? NotNow : Color::White);
    bool lit = iSPVal >= 1 && !isNotNow;
    if (lit && IsGuided(eTutorial::GAMEPLAY_1)) {
        eTutorialControlState step = TutorialEvents::TutorialControlState();
        if (step == eTutorialControlState::FILL_SP1) lit = iSPVal == 1;
        if (step == eTutorialControlState::FILL_SP3) lit = iSPVal == 3;
        if (step == eTutorialControlState::FINISH) lit = false;
    }
    if (iSPVal >= 1) m_spEffectSprite->SetColor(ColorOf(iSPVal - 1));
    SetActive(m_spEffectSprite, lit);
}

void PanelGameControls::OnTutorialSpEnabled() {
    if (!IsGuided(eTutorial::GAMEPLAY_1)) return;
    eTutorialControlState step = TutorialEvents::TutorialControlState();
    AnimationController* robot = ActiveRobot();
    if (step == eTutorialControlState::FILL_SP1) {
        buttons[3]->SetControlIsEnabled(false);
        TutorialEvents::OnTutorialControlButtonClick(step);
    } else if (step == eTutorialControlState::FILL_SP3) {
        if (robot &&
            robot->battleGauge->BattleGaugePoints() < robot->battleGauge->Threshold(eSP_LEVEL::LEVEL_3) - 0.05f)
            buttons[3]->SetControlIsEnabled(false);
        else TutorialEvents::OnTutorialControlButtonClick(step);
    }
}

void PanelGameControls::OnTutorialDpadEnable(bool value) {
    m_objAllControl->SetActive(value);
    if (!IsGuided(eTutorial::GAMEPLAY_1) && !IsGuided(eTutorial::GAMEPLAY_2)) return;
    PanelIngameTutorialEvents::OnGetControlsObjs(m_controlsObj);
    SPButton->SetActive(false);
}

void PanelGameControls::OnSetUiHandles() {
    ZELTTagTeam* team = Fight::Current().teams.PlayerTagTeam();
    if (!team) return;
    for (auto& robot : team->PlayerList()) {
        UserInputController* input = robot->InputContoller();
        if (!input) continue;
        input->leftPunch = buttons[0], input->rightPunch = buttons[1];
        input->block = buttons[2], input->special = buttons[3];
    }
}

void PanelGameControls::OnBattleMeterInit(bool player, bool, bool, float) {
    if (!player) return;
    m_objSpProgress->SetFill(0), m_objSpProgress->SetColor(ColorOf(0));
    SetSpButtonSprite(0);
}

void PanelGameControls::OnUpdateBattleMeter(bool player, float) {
    AnimationController* robot = player ? ActiveRobot() : nullptr;
    if (!robot || !robot->battleGauge) return;
    const BattleGaugeSystem& gauge = *robot->battleGauge;
    int level = std::min(int(gauge.BattleGaugePoints() / LevelPoints), Number(gauge.MAX_SPLVL_UNLOCKED));
    float full = std::min(1.0f, gauge.BattleGaugePoints() / gauge.GetMaxBGPBasedOnSPLevelUnlocked());
    m_objSpProgress->SetColor(ColorOf(level));
    m_objSpProgress->SetFill(0.5f + 0.5f * full);  // the gauge is the left half of a ring, so it begins at 0.5
}
