#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/SaveChanges.h"
#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/base/JsonForward.h"
#include "engine/base/Ptr.h"
#include "online/records/QV_Types.h"

class QV_Player;
class SyncInfo;
struct SaveState;

// Saves the player's progress in an encrypted file on this machine, and with the online service. A section that
// couldn't be read stays as it is until its owner writes a new one.
class PlayerSaveData final : public engine::Tracked, public SaveChanges {
public:
    PlayerSaveData();
    ~PlayerSaveData();
    // Weighted sum of what the player has gained.
    double m_fOverAllGameProgressionCount = 0;
    static PlayerSaveData* Instance;  // may be null in tools and tests

    bool loaded = false;
    bool IsEmpty() const;

    void SetDirty(int dirty, bool bForcedLocal = false, bool bForcedServer = false) override;
    void Save(SaveTo to = SaveTo::Soon) override;
    void LateUpdate();  // call it each frame: saves what has changed
    void Load();
    void ClearAll(bool bFromServer);
    void RegisterCallbacks();
    void DeRegisterCallbacks();

    bool IsDataBelongsTo(const QV_Player* player) const;
    std::unique_ptr<SyncInfo> GetLocalSyncInfo() const;
    void SyncToServer();
    bool HasMetService() const;  // it is decided whether the local save or the service's copy counts
    bool IsSending() const;
    void Close();
    void BecomeAccount();
    struct PlayerHere {
        std::string userName, folder;
    };
    static std::vector<PlayerHere> PlayersHere();  // players with an account whose saves are on this machine
    static std::string NewFolder(const std::string& userName);
    // Moves a visitor who plays in the folder of the machine's owner into a separate folder. True if the save must be
    // read again.
    static bool GiveBackPlace();
    // Shows the player the progress of an earlier day beside the present one. If the player chooses the earlier one,
    // the game starts again with it.
    void OfferEarlier(const std::string& day, Callback<> taken);
    // The saves that are kept beside the current one, except those of other players.
    std::vector<std::string> Others() const;
    // Shows the saves of `Others` one by one. If the player chooses one, the game starts again with it, and the current
    // save is kept.
    void OfferOthers();
    static std::optional<engine::Json> GetDictionary(std::string_view data, bool bUnCompress, bool isJsonFormat);
    void OnGetUserSavedDataSuccessEvent(const TextMap& data);

    static void Flush();          // waits until everything is written to the disk
    std::string Trouble() const;  // why the save couldn't be written; empty if it was
    // Asks the player what to do if the save couldn't be read and the service has sent no other. Returns whether it
    // asks.
    bool AsksAboutLoss(Callback<> beginAnew);

private:
    std::unique_ptr<SaveState> state_;

    std::string PackSyncInfo(const engine::Json& packed) const;
    bool BelongsToAnother() const;
    bool SaveLocal();
    void WatchDisk();
    void SaveToServer(bool forced);
    void PackSections();
    void UnpackSave();
    void Adopt(engine::Json save);
    void AskWhichCounts();
    void OfferOther(const std::vector<std::string>& places, std::size_t at);
    void GoBackTo(engine::Json earlier, const Callback<>& taken);
    // Stores the save in a new file. Returns an error text if that fails.
    std::string KeepAsOther(const engine::Json& save) const;
    void FollowService();
};
