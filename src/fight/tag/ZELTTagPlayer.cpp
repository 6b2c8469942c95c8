#include "fight/tag/ZELTTagPlayer.h"

#include "config/GameVariableAPI.h"
#include "core/CharacterTypes.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/ai/NewAISettings.h"
#include "fight/ai/TagData.h"
#include "fight/camera/SpecialCamera.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/AnimationEvents.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/NormalRobotConfig.h"
#include "fight/fighter/UserInputController.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/tag/ZELTTagTeam.h"
#include "robots/CharacterDetails.h"

ZELTTagPlayer::ZELTTagPlayer() = default;
ZELTTagPlayer::~ZELTTagPlayer() = default;

ZELTHealthManager* ZELTTagPlayer::HealthMgr() const { return m_controlScript->m_HealthManager.Get(); }
BattleGaugeSystem* ZELTTagPlayer::BattleGague() const { return m_controlScript->battleGauge.Get(); }
bool ZELTTagPlayer::IsAlive() const { return m_controlScript && !HealthMgr()->WillDie(); }

void ZELTTagPlayer::SetPlayerObjectState(bool a_active) { m_playerObject->Parent()->SetActive(a_active); }

void ZELTTagPlayer::PreInitialiaze(const Ptr<Contender>& contender) {
    m_contender = contender;
    m_charDetail = contender->robot;
    BuildModel();
    BuildFighter();
    BuildSpecialCamera();
    bool isPlayedByAI = !m_isPlayer || Fight::Current().setup.IsAIvsAIModeEnabled;
    if (isPlayedByAI) BindAI();
    if (m_isPlayer) {
        m_inputContoller = m_playerObject->Add<UserInputController>();
        m_inputContoller->playerAnimController = m_controlScript;
        m_inputContoller->SetEnabled(!isPlayedByAI);
    }
    m_controlScript->m_HealthManager = m_playerObject->Add<ZELTHealthManager>();
    m_controlScript->m_HealthManager->InitHealth(m_controlScript.Get());
}

void ZELTTagPlayer::BuildModel() {
    m_charInfo = std::make_unique<NormalRobotConfig>(m_charDetail,
                                                     m_isPlayer ? eRobotType::USER_ROBOT : eRobotType::OPPONENT_ROBOT);
    m_playerObject = m_charInfo->Torso;
    m_playerObject->name = (m_isPlayer ? "Player_" : "Opponent_") + m_playerObject->name;
}

void ZELTTagPlayer::SetCapsuleSize() { m_controlScript->footing.capsuleRadius = m_charDetail->m_capsuleRadius; }

void ZELTTagPlayer::BuildFighter() {
    m_controlScript = m_playerObject->Get<AnimationController>();
    SetCapsuleSize();
    AnimationController& fighter = *m_controlScript;
    fighter.robotConfiguration = m_charInfo.get();
    fighter.m_tagPlayer = this;
    fighter.SetContender(m_contender);
    fighter.playerNum = m_isPlayer ? 1 : 2;
    fighter.GetRigidBody();
    fighter.AnimationInfoLoader();
    fighter.GetHandles();

    m_aniamtinEventScript = m_playerObject->Add<AnimationEvents>();
    m_aniamtinEventScript->animController = &fighter;
    m_aniamtinEventScript->GetHandles();
    m_aniamtinEventScript->CreateAnimationEventCommonMoves();
    fighter.battleGauge = m_playerObject->Add<BattleGaugeSystem>();
    fighter.battleGauge->InitBattleGuageConstants(m_isPlayer, *m_contender);
}

void ZELTTagPlayer::BuildSpecialCamera() {
    m_goPlayerSPCam = SceneObject::New((m_isPlayer ? "PlayerSPCam_" : "OpponentSPCam_") +
                                       std::string(NameOf(m_charDetail->m_eNames)));
    if (!m_isPlayer) m_goPlayerSPCam->transform.SetLocalScale({-1, 1, 1});
    m_objPlayerSPCam = SceneObject::New("Camera", m_goPlayerSPCam.Get())->Add<SpecialCamera>();
    m_controlScript->SetMySpecialCamera(m_objPlayerSPCam.Get());
    m_objPlayerSPCam->LoadCameraAnimations(*m_charInfo);
    m_objPlayerSPCam->AddFadeEventsToIntro(*m_charInfo);
}

// All robots of a side play with the difficulty that is set for the fight, but each has its own aggression.
void ZELTTagPlayer::BindAI() {
    NewAIController* ai = m_playerObject->GetOrAdd<NewAIController>();
    ai->isPlayer = m_isPlayer;
    const char* files[] = {"aiconfig/AINew.txt", "aiconfig/AINewPractice.txt"};
    for (std::size_t i = 0; i < 2; ++i) {
        ai->settingsArray[i] = Make<NewAISettings>();
        ai->settingsArray[i]->aiDataFile = GameVariableAPI::GetLocalFileData(files[i]);
    }
    ai->m_eRobotBehavior =
        Fight::Current().setup.IsAIvsAIModeEnabled ? eRobotBehavior::Agg : m_charDetail->m_robotBehavior;
    if (m_charDetail->m_aggressionPercentage > 0)
        ai->AggressionPercentage = float(m_charDetail->m_aggressionPercentage);
    ai->SetDiffculty(0);
    m_controlScript->m_objAIComponent = ai;
    ai->SetBehaviour(Fight::Current().setup);

    tagData = Make<TagData>(TagData::AI_Type::NORMAL, TagData::AI_Type::NORMAL);
    AITaggingController& tagging = AITaggingController::Instance();
    // Adds the robot only once, even if the AI's table has several lines for its role. Otherwise the AI would choose it
    // more often.
    if (tagData->ReadParameters(tagging.TaggingParams()) && !m_isPlayer) tagging.AddTagData(tagData);
}

void ZELTTagPlayer::LoadUniqueReactions(const ZELTTagTeam& oppTeam) {
    for (auto& opponent : oppTeam.PlayerList()) m_charInfo->LoadUniqueReactions(*opponent->m_charInfo);
}

void ZELTTagPlayer::Clear() {
    m_controlScript = nullptr;
    m_contender = nullptr;
    m_charDetail = nullptr;
    m_playerObject = nullptr;
    m_charInfo.reset();
}
