#pragma once
#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

struct OBException;

// Handles the answer about the player's saved data while the game starts.
class AsyncSaveData : public engine::Tracked {
public:
    AsyncSaveData();
    ~AsyncSaveData() { ExpireMark(); }

private:
    void OnFetched(const TextMap& data);
    void OnFetchFailed(const OBException& error);
    void LoadCatalogue();
    void PushLocalSave();
};
