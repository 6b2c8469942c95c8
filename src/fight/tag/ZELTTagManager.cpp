#include "fight/tag/ZELTTagManager.h"

#include <algorithm>

#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"

namespace {

int NextAlive(const ZELTTagTeam& team) {
    int size = int(team.PlayerList().size()), active = team.GetPlayerIndex();
    int next = active + 1 < size ? active + 1 : 0;
    if (next < size && team.Member(next)->IsAlive()) return next;
    for (auto& member : team.PlayerList())
        if (member->index != active && member->IsAlive()) return member->index;
    return active;
}

eRobotType Other(eRobotType type) {
    return type == eRobotType::USER_ROBOT ? eRobotType::OPPONENT_ROBOT : eRobotType::USER_ROBOT;
}

const bool abilitiesSee = (
    RobotInRing::Find = [](int playerNum) -> RobotInRing* {
        const ZELTTagManager& teams = Fight::Current().teams;
        return playerNum == 1 ? teams.GetCurrentPlayer() : teams.GetCurrentOpponent();
    },
    true);

}  // namespace

ZELTTagManager::ZELTTagManager() = default;
ZELTTagManager::~ZELTTagManager() = default;

void ZELTTagManager::InitPlayerTagTeam(const std::vector<Ptr<Contender>>& a_playerTagList,
                                       const std::string& a_teamName) {
    m_playerTagTeam = std::make_unique<ZELTTagTeam>();
    m_playerTagTeam->Init(a_playerTagList, a_teamName);
}
void ZELTTagManager::InitOpponentTagTeam(const std::vector<Ptr<Contender>>& a_OppTagList,
                                         const std::string& a_teamName) {
    m_opponentTagTeam = std::make_unique<ZELTTagTeam>();
    m_opponentTagTeam->Init(a_OppTagList, a_teamName);
}
ZELTTagTeam* ZELTTagManager::Team(eRobotType type) const {
    return type == eRobotType::USER_ROBOT ? m_playerTagTeam.get() : m_opponentTagTeam.get();
}

bool ZELTTagManager::CanSwap(bool a_isPlayer) const {
    const ZELTTagTeam* team = a_isPlayer ? PlayerTagTeam() : OpponentTagTeam();
    return team && std::ranges::any_of(team->PlayerList(), [&](auto& member) {
               return member->index != team->GetPlayerIndex() && member->IsAlive();
           });
}
bool ZELTTagManager::IsRobotAlive(eRobotType type, int robotIndex) const {
    const ZELTTagPlayer* member = Team(type)->Member(robotIndex);
    return member && member->IsAlive();
}
bool ZELTTagManager::AreAllDead(eRobotType type) const { return GetAliveRobotCount(type) == 0; }
int ZELTTagManager::GetAliveRobotCount(eRobotType type) const {
    return int(std::ranges::count_if(Team(type)->PlayerList(), [](auto& member) { return member->IsAlive(); }));
}

bool ZELTTagManager::IsThisReaction(CharacterState s) {
    return States::IsBetween(s, CharacterState::LeftPunchBlockReaction, CharacterState::PowerfulTurboReaction) ||
           States::IsBetween(s, CharacterState::SpecialMove1Reaction, CharacterState::RipOffReaction);
}
bool ZELTTagManager::IsThisSpecial(CharacterState s) {
    return States::IsBetween(s, CharacterState::SpecialMove1, CharacterState::SpecialMove3Fail) ||
           States::IsBetween(s, CharacterState::SpecialMove1Reaction, CharacterState::SpecialMove3BlockReaction);
}
bool ZELTTagManager::IsThisHp(CharacterState s) {
    return States::IsBetween(s, CharacterState::DoubleUppercut, CharacterState::PowerfulTurbo);
}

bool ZELTTagManager::IsFighterFree(eRobotType type) const {
    const AnimationController& own = *Team(type)->GetActivePlayer();
    CharacterState other = Team(Other(type))->GetActivePlayer()->state;
    return own.bIsReadyToAct && !IsThisReaction(own.state) && !IsThisSpecial(other) && !IsThisHp(other);
}
bool ZELTTagManager::CanTagNow(eRobotType type, int robotIndex) const {
    bool isPlayer = type == eRobotType::USER_ROBOT;
    int active = Team(type)->GetPlayerIndex();
    return GameStateMachine::State == ZELTGameState::Fight_With_AI && !IsSwapLocked(isPlayer) && robotIndex != active &&
           IsRobotAlive(type, active) && IsRobotAlive(type, robotIndex) && CanSwap(isPlayer) && IsFighterFree(type);
}

AnimationController* ZELTTagManager::GetActivePlayerControlScript() const {
    return m_playerTagTeam ? m_playerTagTeam->GetActivePlayer() : nullptr;
}
AnimationController* ZELTTagManager::GetActiveOpponentControlScript() const {
    return m_opponentTagTeam ? m_opponentTagTeam->GetActivePlayer() : nullptr;
}

int ZELTTagManager::GetActivePlayerIndex() const { return m_playerTagTeam->GetPlayerIndex(); }
int ZELTTagManager::GetActiveOpponentIndex() const { return m_opponentTagTeam->GetPlayerIndex(); }
int ZELTTagManager::GetPrevPlayerIndex() const { return m_playerTagTeam->GetPreviousPlayerIndex(); }
int ZELTTagManager::GetPrevOpponentIndex() const { return m_opponentTagTeam->GetPreviousPlayerIndex(); }
int ZELTTagManager::GetNextPlayerIndex() const { return NextAlive(*m_playerTagTeam); }
int ZELTTagManager::GetNextOpponentIndex() const {
    int next = GetActiveOpponentIndex() + 1;
    return next < GetOpponentTeamSize() ? next : 0;
}
int ZELTTagManager::GetPlayerTeamSize() const { return m_playerTagTeam ? m_playerTagTeam->GetSize() : 0; }
int ZELTTagManager::GetOpponentTeamSize() const { return m_opponentTagTeam ? m_opponentTagTeam->GetSize() : 0; }
void ZELTTagManager::SetPlayerToBeTaggedIn(int playerIndex) { m_playerTagTeam->SetPlayerToBeTaggedIn(playerIndex); }
void ZELTTagManager::SetOpponentToBeTaggedIn(int playerIndex) { m_opponentTagTeam->SetPlayerToBeTaggedIn(playerIndex); }

void ZELTTagManager::DisableNonPlayingCharacters() {
    m_playerTagTeam->DisableNonPlaying();
    m_opponentTagTeam->DisableNonPlaying();
}
void ZELTTagManager::DisableRobot(eRobotType type) {
    if (type == eRobotType::NONE) return;
    if (ZELTTagPlayer* previous = Team(type)->Member(Team(type)->GetPreviousPlayerIndex()))
        previous->SetPlayerObjectState(false);
}
void ZELTTagManager::AddControllersAndEvents() {
    m_playerTagTeam->LoadUniqueReactions(*m_opponentTagTeam);
    m_opponentTagTeam->LoadUniqueReactions(*m_playerTagTeam);
}

void ZELTTagManager::InitGameplayStats(const FightSetup& fight) {
    for (eRobotType side : {eRobotType::USER_ROBOT, eRobotType::OPPONENT_ROBOT}) {
        if (!Team(side)) continue;
        for (const Ptr<Contender>& robot : Team(side)->InFight()) {
            robot->EnhanceAbilities(fight.Enhances(side) ? fight.enhancement : Ptr<EnhancementData>());
            robot->AdjustAbilitiesForSynergy();
            robot->CheckForPowerEpisodeIndex(fight.mode, fight.nodeDifficulty);
            if (fight.nodeIndex >= 0) robot->CheckForPowerFightIndex(fight.mode, fight.nodeIndex);
        }
    }
}

void ZELTTagManager::Clear() {
    if (m_playerTagTeam) m_playerTagTeam->Clear();
    if (m_opponentTagTeam) m_opponentTagTeam->Clear();
    m_playerTagTeam.reset(), m_opponentTagTeam.reset();
    playerSwapLockTime = opponentSwapLockTime = 0;
}

void ZELTTagManager::Update() {
    if (GameStateMachine::State != ZELTGameState::Fight_With_AI && GameStateMachine::State != ZELTGameState::Special)
        return;
    for (float* lock : {&playerSwapLockTime, &opponentSwapLockTime})
        if (*lock > 0) *lock -= Time::Delta();
}
