// Stands in for what the match still has to bring: each definition gives way to the real one.
// Remove this file when the whole fight runs.
#include "fight/ai/AITaggingController.h"
#include "fight/match/InitBaseGame.h"
#include "fight/match/ZELTLevelManager.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"

#define PENDING __attribute__((weak))

PENDING ZELTTagPlayer* ZELTTagTeam::Member(int) const { return nullptr; }
PENDING ZELTHealthManager* ZELTTagPlayer::HealthMgr() const { return nullptr; }
PENDING bool ZELTTagManager::IsThisSpecial(CharacterState) { return false; }
PENDING bool ZELTTagManager::IsThisReaction(CharacterState) { return false; }
PENDING int ZELTTagManager::GetPrevPlayerIndex() const { return 0; }
PENDING int ZELTTagManager::GetNextPlayerIndex() const { return 0; }
PENDING int ZELTTagManager::GetNextOpponentIndex() const { return 0; }
PENDING int ZELTTagManager::GetAliveRobotCount(eRobotType) const { return 0; }
PENDING int ZELTTagManager::GetActivePlayerIndex() const { return 0; }
PENDING AnimationController* ZELTTagManager::GetActivePlayerControlScript() const { return nullptr; }
PENDING AnimationController* ZELTTagManager::GetActiveOpponentControlScript() const { return nullptr; }
PENDING void ZELTTagManager::DisableRobot(eRobotType) {}
PENDING bool ZELTTagManager::CanSwap(bool) const { return false; }
PENDING Ref<ZELTLevelManager> ZELTLevelManager::instance_;
PENDING void ZELTLevelManager::StopSpTapping(bool) {}
PENDING void ZELTLevelManager::StartSpTapping(CharacterState, eRobotType) {}
PENDING void ZELTLevelManager::AddAudioFileName(const std::string&) {}
PENDING eRobotType InitBaseGame::checkBestOfNWinlooseCondition(eRobotType winner) const { return winner; }
PENDING bool InitBaseGame::b_LoadingCompleted = false;
PENDING Ref<InitBaseGame> InitBaseGame::_instance;
PENDING void InitBaseGame::ResetIdelVoTriggerData() {}
PENDING void InitBaseGame::PlayMatchStartCommentry(eCommentryTriggerConditions) {}
PENDING void InitBaseGame::PlayAbilityVO(const std::string&, float) {}
PENDING Event<AnimationController*, AnimationController*, float> InitBaseGame::OnRoundEnds;
PENDING void InitBaseGame::GoToRoundEnd() {}
PENDING int InitBaseGame::GetLeadingPlayerNumber() const { return -1; }
PENDING void InitBaseGame::ChickWinLoseOnRoundEnds(AnimationController*, AnimationController*, float) {}
PENDING void AITaggingController::PerformTagInTagOut(const Ptr<TagData>&, CharacterState) {}
PENDING AITaggingController& AITaggingController::Instance() { throw std::logic_error("no tagging yet"); }
PENDING Ptr<TagData> AITaggingController::GetNextPlayerToTagIn() { return nullptr; }
