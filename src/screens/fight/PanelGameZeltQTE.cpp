#include <fmt/format.h>

#include <cmath>
#include <glm/geometric.hpp>
#include <utility>

#include "engine/base/Random.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/scene/Time.h"
#include "engine/widgets/Widgets.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/camera/GameCamera.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/events/PanelGameZeltQTEEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/QTEventManager.h"
#include "fight/fighter/QuickCharacterController.h"
#include "fight/fighter/RobotConfig.h"
#include "fight/match/Fight.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/vfx/EffectBook.h"
#include "fight/view/FightEye.h"
#include "screens/fight/SteadyTaps.h"
#include "screens/frame/UIManager.h"
#include "ui/PanelBase.h"
#include "ui/ParticleSpawnner.h"
#include "ui/events/FightSoundEvents.h"
#include "ui/events/TutorialEvents.h"
#include "ui/settings/PlayerControls.h"

// Shows the player what to do in a quick-time event.
class PanelGameZeltQTE : public PanelBase, public PanelGameZeltQTEEvents {
public:
    static constexpr int Bubbles = 4;

    void Update() override;

private:
    WIDGET(SceneObject, QTESpecialTap);
    WIDGET(SceneObject, QTESpecialRight);
    WIDGET(SceneObject, QTESpecialUp);
    WIDGET(SceneObject, QTESpecialTapDefanece);
    WIDGET(SceneObject, QTESpecialRightDefanece);
    WIDGET(SceneObject, QTESpecialUpDefanece);
    WIDGET(SceneObject, QTERipOff);
    WIDGET(UISprite, m_objRipOffButton);         // the bubble that the player must tap
    WIDGET(UISprite, m_transRipOffScaleBubble);  // a ring that grows while the time runs out
    WIDGET(ParticleSpawnner, m_transBubblePopVFX);
    WIDGET(UILabel, labelPopped);  // how many bubbles are popped, such as "2/4"
    WIDGETS(SceneObject, objKey, Optional);
    VALUE(float, m_fRipOffGlowQTEAzimuthAngle, 180);
    VALUE(float, m_fRipOffGlowQTEInclinationAngle, 0);
    VALUE(float, m_fGameCamSpecificRadius, 5);
    // Height at which the camera looks, as a share of the height of the robot's head.
    VALUE(float, m_fRipOffGlowQTELookAtHeight, 0.6f);
    VALUE(float, m_fRipOffBubblePopQTEInfoDuration, 0.6f);  // seconds for which the camera moves towards the robot
    VALUE(float, bubbleDisplayDurationBase, 2);
    VALUE(float, m_fInterBubbleWaitTime, 0.35f);
    HANDLER(BubbleTapAction);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;

    enum class Phase { Idle, Reading, Bubble, Pause, Ending };
    void ShowQTE(const std::string& key, eQTEType type, eGestureEventTypes direction);
    void HidePrompts();
    void HideQTE(const std::string& key);
    void OnKey(int key);
    void ReadStick();
    void OnStartRipOffQte();
    void StartRipOffBubblePopQTEvents();
    void LetSmoke(SceneObject& neck);
    void TurnCamera(AnimationController& robot);
    void ShowNextBubbleAtRandomPosition();
    float BubbleTime() const;
    void CountBubbles(int popped);
    void ChangeRipoffBubbleColor(const Color& color);
    void Fail();
    void GoBackToGameMode();
    void HandleBubblePopRipOffQTEFail();
    void EndRipOff();
    bool IsGuided() const;

    SteadyTaps steadyTaps;
    Key stick = Key::None;  // where the gamepad's stick points, as the button of that direction
    Phase phase = Phase::Idle;
    // Seconds of real time in this phase, counted from 0 again after a pause of the fight.
    float clock = 0;
    float bubbleSeconds = 2, m_fGameCamOrigSpeed = 4.5f;
    int m_iCurrentBubbleCounter = 0;
    Ref<AnimationController> m_objPlayerAnimController;
    Ref<SceneObject> smoke;
    std::vector<Ref<SceneObject>> m_lstBodyPartsTransforms;
    int m_iBodyPart = 0;
};

LAYOUT_CLASS(PanelGameZeltQTE);

namespace {

const Color ToTap{0, 0.91f, 1, 1}, Missed{1, 0, 0, 1}, Tapped{0, 1, 0, 1};
constexpr float EndDelay = 0.2f, TurnSpeed = 11;

ZELTTagManager& Tags() { return Fight::Current().teams; }

}  // namespace

void PanelGameZeltQTE::InitializePanel() {
    HideQTE("");
    QTEventManager::OnQTEStarted.Add(this, &PanelGameZeltQTE::ShowQTE);
    QTEventManager::OnInputOver.Add(this, &PanelGameZeltQTE::HidePrompts);
    QTEventManager::OnQTEStopped.Add(this, &PanelGameZeltQTE::HideQTE);
    OnStartRipOffQteEvent.Add(this, &PanelGameZeltQTE::OnStartRipOffQte);
    PanelGameNotificationEvents::OnLastWordEvent.Add(this, [this](const std::string&) { HidePrompts(); });
    Input::OnKey.Add(this, [this](Key key, bool down) {
        if (down) OnKey(int(key)), steadyTaps.Begin(key);
    });
    // Seconds for each bubble, the same for all bubbles of a fight but the first.
    bubbleSeconds = bubbleDisplayDurationBase * Random::Game.Range(0.5f, 1.0f);
    QTERipOff->SetActive(false);
}

void PanelGameZeltQTE::PrepareEnablePanel(bool) {
    for (auto& key : objKey) key->SetActive(!Input::HasTouch());
    if (smoke) Destroy(smoke.Get());
}

bool PanelGameZeltQTE::IsGuided() const {
    return TutorialEvents::Active() && TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_1;
}

void PanelGameZeltQTE::ShowQTE(const std::string&, eQTEType type, eGestureEventTypes direction) {
    bool attacks = type == eQTEType::DAMAGE_QTE;
    if (direction == eGestureEventTypes::Tap) (attacks ? QTESpecialTap : QTESpecialTapDefanece)->SetActive(true);
    if (direction == eGestureEventTypes::Right) (attacks ? QTESpecialRight : QTESpecialRightDefanece)->SetActive(true);
    if (direction == eGestureEventTypes::Up) (attacks ? QTESpecialUp : QTESpecialUpDefanece)->SetActive(true);
}

void PanelGameZeltQTE::HidePrompts() {
    for (auto* prompt : {&QTESpecialTap, &QTESpecialRight, &QTESpecialUp, &QTESpecialTapDefanece,
                         &QTESpecialRightDefanece, &QTESpecialUpDefanece})
        (*prompt)->SetActive(false);
}

void PanelGameZeltQTE::HideQTE(const std::string&) {
    HidePrompts();
    eTutorialControlState step = TutorialEvents::TutorialControlState();
    if (IsGuided() && (step == eTutorialControlState::PERFORMSP1 || step == eTutorialControlState::PERFORMSP3))
        TutorialEvents::OnTutorialControlButtonClick(step);
}

void PanelGameZeltQTE::OnKey(int key) {
    Key pressed = PlayerControls::Meant(Key(key));
    bool tap = pressed == Key::Space || pressed == Key::J || pressed == Key::K || pressed == Key::PadSouth;
    if (phase == Phase::Bubble && tap) return BubbleTapAction();
    if (!QTEventManager::IsActive()) return;
    QTEventManager& events = QTEventManager::Instance();
    if (tap) events.ReceiveInputs(eGestureEventTypes::Tap);
    if (pressed == Key::Right || pressed == Key::D || pressed == Key::PadRight)
        events.ReceiveInputs(eGestureEventTypes::Right);
    if (pressed == Key::Up || pressed == Key::W || pressed == Key::PadUp) events.ReceiveInputs(eGestureEventTypes::Up);
    if (pressed == Key::Left || pressed == Key::A || pressed == Key::PadLeft)
        events.ReceiveInputs(eGestureEventTypes::Left);
    if (pressed == Key::Down || pressed == Key::S || pressed == Key::PadDown)
        events.ReceiveInputs(eGestureEventTypes::Down);
}

void PanelGameZeltQTE::OnStartRipOffQte() {
    if (IsGuided()) {
        if (TutorialEvents::TutorialControlState() == eTutorialControlState::FINISH)
            TutorialEvents::OnTutorialControlButtonClick(eTutorialControlState::FINISH);
        FightSoundEvents::OnPlayAudio(eAudioSource::VOICE_COMM1, "Ripoff_Prompt", false, 1.7f);
    }
    HideQTE("");
    PanelGameNotificationEvents::OnUpdateResetEvent();
    StartRipOffBubblePopQTEvents();
    if (!TutorialEvents::Active() && m_objPlayerAnimController &&
        m_objPlayerAnimController->blows.NoOfSucessfullHit == 1)
        FightSoundEvents::OnPlayAudio(eAudioSource::VOICE_COMM1, "T2T_Bam", false, 0);
}

void PanelGameZeltQTE::StartRipOffBubblePopQTEvents() {
    AnimationController *mine = Tags().GetActivePlayerControlScript(), *other = Tags().GetActiveOpponentControlScript();
    if (!mine || !other) return;
    m_objPlayerAnimController = mine;
    mine->SetState(CharacterState::Stance, 0);
    if (other->AIHandler()) other->AIHandler()->SetEnabled(false);
    m_lstBodyPartsTransforms.clear();
    if (RobotConfig* body = other->RobotConfiguration())
        for (auto* part : {&body->Head, &body->Neck, &body->Chest, &body->L_UpperArm, &body->L_Forearm,
                           &body->R_UpperArm, &body->R_Forearm})
            if (*part) m_lstBodyPartsTransforms.push_back(*part);
    if (auto* model = mine->m_myCharacterController()) model->EnableDisableMeshRender(false);
    if (RobotConfig* body = other->RobotConfiguration(); body && body->Neck) LetSmoke(*body->Neck);
    TurnCamera(*mine);
    if (auto* eye = FightEye::Current()) eye->ShowBeaten(&other->Object());
    QTERipOff->SetActive(true);
    SetActive(m_objRipOffButton, false);
    CountBubbles(0);
    phase = Phase::Reading, clock = 0;
    Fight::Current().isTearing = true;
}

// Lets smoke rise from the beaten robot's neck. It gets a name of its own, because `FightView` hides smoke called
// "damage_smoke" on a robot without health.
void PanelGameZeltQTE::LetSmoke(SceneObject& neck) {
    smoke = EffectBook::Get().Build("damage_smoke", &neck);
    if (!smoke) return;
    smoke->name = "beaten_smoke";
    smoke->transform.SetLocalAngles({-90, 0, 0});
    smoke->SetActive(true);
}

// Moves the camera close to the beaten robot. The camera's old position is stored in `robot.ending`, and restored
// later.
void PanelGameZeltQTE::TurnCamera(AnimationController& robot) {
    GameCamera* camera = robot.m_objGameCamera.Get();
    if (!camera) return;
    robot.ending.AzimuthAngleBeforeRipOffQTE = camera->Theta_Deg;
    robot.ending.InclinationAngleBeforeRipOffQTE = camera->Phi_Deg;
    robot.ending.bIsSpecificRadiusBeforeRipOffQTE = camera->bIsSpecificRadius;
    robot.ending.GameCamSpecificRadiusBeforeRipOffQTE = camera->m_fSpecificRadius;
    robot.ending.LookAtHeightBeforeRipOffQTE = camera->yOffset;
    camera->Theta_Deg = m_fRipOffGlowQTEAzimuthAngle, camera->Phi_Deg = m_fRipOffGlowQTEInclinationAngle;
    camera->bIsSpecificRadius = true, camera->m_fSpecificRadius = m_fGameCamSpecificRadius;
    float head = m_lstBodyPartsTransforms.empty() ? 1.4f : m_lstBodyPartsTransforms[0]->transform.Position().y;
    camera->yOffset = head * m_fRipOffGlowQTELookAtHeight;
    m_fGameCamOrigSpeed = std::exchange(camera->movementSpeed, TurnSpeed);
    camera->Init();
}

void PanelGameZeltQTE::ReadStick() {
    constexpr float Pushed = 0.6f;
    const glm::vec2 tilt = Input::Stick(0);
    const bool isAcross = std::abs(tilt.x) > std::abs(tilt.y);
    const Key now = glm::length(tilt) < Pushed ? Key::None
                    : isAcross                 ? (tilt.x > 0 ? Key::PadRight : Key::PadLeft)
                                               : (tilt.y > 0 ? Key::PadUp : Key::PadDown);
    if (std::exchange(stick, now) != now && now != Key::None) OnKey(int(now)), steadyTaps.Begin(now);
}

void PanelGameZeltQTE::Update() {
    ReadStick();
    if (Key held = steadyTaps.Due(stick); QTEventManager::IsActive() && held != Key::None) OnKey(int(held));
    if (phase == Phase::Idle || phase == Phase::Ending) return;
    if (UIManager::StateGame() == UIManager::GameState::PAUSE) return void(clock = 0);
    clock += Time::UnscaledDelta();
    switch (phase) {
        case Phase::Reading:
            if (clock > m_fRipOffBubblePopQTEInfoDuration) ShowNextBubbleAtRandomPosition();
            break;
        case Phase::Bubble:
            m_transRipOffScaleBubble->transform().SetLocalScale(glm::vec3(std::min(clock / BubbleTime(), 1.0f)));
            if (clock > BubbleTime() && !IsGuided()) Fail();
            break;
        default:
            if (m_iCurrentBubbleCounter == Bubbles) {
                phase = Phase::Ending;
                CallLater("GoBackToGameMode", EndDelay, [this] { GoBackToGameMode(); });
            } else if (clock > m_fInterBubbleWaitTime) {
                ShowNextBubbleAtRandomPosition();
            }
    }
}

void PanelGameZeltQTE::ShowNextBubbleAtRandomPosition() {
    glm::vec2 place(0, 0);
    if (Camera* camera = Camera::Main(); camera && !m_lstBodyPartsTransforms.empty()) {
        int parts = int(m_lstBodyPartsTransforms.size());
        m_iBodyPart = (m_iBodyPart + (parts > 1 ? Random::Game.Range(1, parts) : 0)) % parts;
        auto& part = m_lstBodyPartsTransforms[std::size_t(m_iBodyPart)];
        if (part) place = glm::vec2(camera->ToScreen(part->transform.Position()));
    }
    m_objRipOffButton->transform().SetPosition({glm::clamp(place, {-700, -380}, {700, 380}), 0});
    m_transRipOffScaleBubble->transform().SetLocalScale(glm::vec3(0));
    SetActive(m_objRipOffButton, true);
    ChangeRipoffBubbleColor(ToTap);
    phase = Phase::Bubble, clock = 0;
    eTutorialControlState step = TutorialEvents::TutorialControlState();
    if (IsGuided() && (step == eTutorialControlState::RIP_OFF || step == eTutorialControlState::RIP_START))
        TutorialEvents::OnTutorialControlButtonClick(step);
}

float PanelGameZeltQTE::BubbleTime() const {
    return m_iCurrentBubbleCounter == 0 ? float(bubbleDisplayDurationBase) : bubbleSeconds;
}

void PanelGameZeltQTE::CountBubbles(int popped) {
    m_iCurrentBubbleCounter = popped;
    labelPopped->SetText(fmt::format("{}/{}", popped, Bubbles));
}

void PanelGameZeltQTE::ChangeRipoffBubbleColor(const Color& color) {
    m_objRipOffButton->SetColor(color);
    m_transRipOffScaleBubble->SetColor(color);
}

void PanelGameZeltQTE::BubbleTapAction() {
    if (phase != Phase::Bubble || UIManager::StateGame() == UIManager::GameState::PAUSE) return;
    FightSoundEvents::OnPlayAudio(eAudioSource::UI, "Button_QTE", false, 0);
    ChangeRipoffBubbleColor(Tapped);
    m_transBubblePopVFX->PlayParticle(m_objRipOffButton->transform().Position());
    CountBubbles(m_iCurrentBubbleCounter + 1);
    phase = Phase::Pause, clock = 0;
}

void PanelGameZeltQTE::Fail() {
    phase = Phase::Ending;
    ChangeRipoffBubbleColor(Missed);
    Time::SetScale(1);
    CallLater("HandleBubblePopRipOffQTEFail", EndDelay, [this] { HandleBubblePopRipOffQTEFail(); });
}

void PanelGameZeltQTE::EndRipOff() {
    phase = Phase::Idle;
    Fight::Current().isTearing = false;
    QTERipOff->SetActive(false);
    if (auto* eye = FightEye::Current()) eye->ShowBeaten(nullptr);
    if (!m_objPlayerAnimController) return;
    if (auto& camera = m_objPlayerAnimController->m_objGameCamera) camera->movementSpeed = m_fGameCamOrigSpeed;
    if (auto* model = m_objPlayerAnimController->m_myCharacterController()) model->EnableDisableMeshRender(true);
}

void PanelGameZeltQTE::GoBackToGameMode() {
    EndRipOff();
    if (m_objPlayerAnimController) m_objPlayerAnimController->ending.PerformRipOffOnQTESuccess(true);
    if (IsGuided() && TutorialEvents::TutorialControlState() == eTutorialControlState::RIP_START)
        TutorialEvents::OnTutorialControlButtonClick(eTutorialControlState::RIP_FINISH);
}

void PanelGameZeltQTE::HandleBubblePopRipOffQTEFail() {
    EndRipOff();
    if (m_objPlayerAnimController) m_objPlayerAnimController->ending.PerformWinOnRipOffQTEFail();
}
