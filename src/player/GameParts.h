#pragma once

class PlayerInventory;
class QuestCallbackManager;
enum class eItemCategory : int;

// Short ways from the player's data to the rest of the game. The player is PlayerData::Instance, the progress
// PlayerProgressionData::Instance, and the saves are PlayerSaveData::Instance.
namespace GameParts {

QuestCallbackManager& Quests();
PlayerInventory* Inventory();                                          // of PlayerData::Instance; null without a player
void UpdateProgression(eItemCategory item, int subType, float count);  // adds to the player's overall progress

// Exists while a save is read. Quests don't count what the player gains meanwhile, because it isn't new.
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
