#pragma once

class GameManager;
class GameVariables;
class InitBaseGame;
class ZELTTagManager;
enum class CharacterState : int;
enum class eFightType : int;
enum class eMatchType : int;
enum class eRobotType : int;

// What the fighters ask of the game around them. Without a running game, as in a test, the answers are the plain ones.
namespace FightContext {

GameManager* Game();  // may be null
ZELTTagManager& Teams();
const GameVariables& Rules();
eFightType FightType();
eMatchType MatchType();
bool IsTitleFight();
bool IsFirstGuidedFight();  // in which special moves always connect and wait for the player
bool IsSecondGuidedFight();
bool IsInFirstTutorial();  // its step, finished before or not
// Has not learnt yet how robots are upgraded and repaired: his own are whole after each fight.
bool IsBeginner();
// Is the match over if this side wins the round? True wherever there are no rounds.
bool IsDecidedBy(eRobotType winner);

}  // namespace FightContext
