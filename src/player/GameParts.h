#pragma once

class PlayerInventory;
class QuestCallbackManager;
enum class eItemCategory : int;

// What the player's model asks of the running game. Tools and tests need no hub: there the quests are quiet ones. The
// player himself is PlayerData::Instance, his progress PlayerProgressionData::Instance, his saves
// PlayerSaveData::Instance.
namespace GameParts {

QuestCallbackManager& Quests();
PlayerInventory* Inventory();                                          // of PlayerData::Instance; null without one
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
