#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/scene/SceneObject.h"

class AnimationController;
class Contender;
class ZELTTagTeam;
struct FightSetup;
enum class CharacterState : int;
enum class eRobotType : int;

// Both teams of the current fight: which robot of each team fights now, and how another one replaces it.
class ZELTTagManager {
public:
    static constexpr float PLAYER_SWAP_LOCK_SEC = 8.5f, OPPONENT_SWAP_LOCK_SEC = 5.0f;

    ZELTTagManager();
    virtual ~ZELTTagManager();

    virtual void InitPlayerTagTeam(const std::vector<Ptr<Contender>>& a_playerTagList,
                                   const std::string& a_teamName = "Player1");
    virtual void InitOpponentTagTeam(const std::vector<Ptr<Contender>>& a_OppTagList,
                                     const std::string& a_teamName = "Player2");
    ZELTTagTeam* PlayerTagTeam() const { return m_playerTagTeam.get(); }
    ZELTTagTeam* OpponentTagTeam() const { return m_opponentTagTeam.get(); }
    ZELTTagTeam* Team(eRobotType type) const;

    // Doesn't check whether the robot may leave now; `CanTagNow` does.
    virtual void SwapRobot(eRobotType type, int robotIndex, CharacterState nextState);
    virtual void ReassignHandlersOnTagInOut();
    void Update();
    bool CanTagNow(eRobotType type, int robotIndex) const;
    bool IsFighterFree(eRobotType type) const;  // the moves of both robots allow this side's robot to leave
    bool IsSwapLocked(bool a_isPlayer) const { return (a_isPlayer ? playerSwapLockTime : opponentSwapLockTime) > 0; }
    bool CanSwap(bool a_isPlayer) const;  // this side has another robot that isn't beaten

    bool IsRobotAlive(eRobotType type, int robotIndex) const;
    bool AreAllDead(eRobotType type) const;
    int GetAliveRobotCount(eRobotType type) const;
    static bool IsThisReaction(CharacterState s);
    static bool IsThisSpecial(CharacterState s);
    static bool IsThisHp(CharacterState s);  // a heavy attack, but not LeftUppercut

    AnimationController* GetActivePlayerControlScript() const;
    AnimationController* GetActiveOpponentControlScript() const;
    AnimationController* GetCurrentPlayer() const { return GetActivePlayerControlScript(); }
    AnimationController* GetCurrentOpponent() const { return GetActiveOpponentControlScript(); }

    int GetActivePlayerIndex() const;
    int GetActiveOpponentIndex() const;
    int GetPrevPlayerIndex() const;
    int GetPrevOpponentIndex() const;
    int GetNextPlayerIndex() const;  // the robot that comes in after a knock-out; the active one if no other is left
    int GetNextOpponentIndex() const;
    int GetPlayerTeamSize() const;  // 0 without a team
    int GetOpponentTeamSize() const;
    void SetPlayerToBeTaggedIn(int playerIndex);
    void SetOpponentToBeTaggedIn(int playerIndex);

    void DisableNonPlayingCharacters();
    void DisableRobot(eRobotType type);
    void AddControllersAndEvents();
    void InitGameplayStats(const FightSetup& fight);
    void Clear();

    std::unique_ptr<ZELTTagTeam> m_playerTagTeam, m_opponentTagTeam;
    // Seconds of fighting until this side may change robots again.
    float playerSwapLockTime = 0, opponentSwapLockTime = 0;

private:
    void TagOut(eRobotType type, int robotIndex, CharacterState nextState);
    void TagIn(eRobotType type);
};
