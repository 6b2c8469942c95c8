#pragma once
#include "app/GameTypes.h"

class PlayerData;
class PlayerInventory;
class PlayerProgressionData;
class PlayerSaveData;
class QuestCallbackManager;
enum class eItemCategory : int;

// The parts of the running game that the player's model talks to. Tools and tests need no hub: there the quests are
// quiet ones, and the player is the one that was made.
namespace GameParts {

eGameMode Mode();
QuestCallbackManager& Quests();
PlayerData* Player();  // null before there is one
PlayerInventory* Inventory();  // of that player; null without one
PlayerProgressionData* Progression();
PlayerSaveData* Save();                                                // null without a hub
int AccountLevel();                                                    // 0 without a player
bool SeasonPassOwned();                                                // and running
void UpdateProgression(eItemCategory item, int subType, float count);  // the player has gained this

// While a save is read, quests hear nothing: what the player already had is no news.
class ReadingSave {
public:
    ReadingSave() { ++depth_; }
    ~ReadingSave() { --depth_; }
    ReadingSave(const ReadingSave&) = delete;
    static bool Now() { return depth_ > 0; }

private:
    static inline int depth_ = 0;
};

}  // namespace GameParts
