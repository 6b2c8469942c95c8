#pragma once
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_User;

// Saved data between the game and the service. While the game starts, the answer to the player's own fetch decides how
// the start goes on.
class AsyncSaveData : public engine::Tracked {
public:
    AsyncSaveData();
    ~AsyncSaveData() { ExpireMark(); }

    void UpdatePlayerGameData(const std::string& key, const std::string& data, const std::string& tag = "");
    void GetuserGameData(const std::string& userName, const std::string& key, const std::string& tag);

private:
    void OnFetched(Ptr<QV_User> user, const TextMap& data, const std::string& version, const std::string& tag);
    void OnFetchFailed(int code, const std::string& error, const std::string& tag);
    void LoadCatalogue();
    void PushLocalSave();
};
