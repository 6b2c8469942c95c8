#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/SaveChanges.h"
#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "online/records/QV_Types.h"

class QV_Player;
class QV_User;
class SaveFile;
class SyncInfo;
namespace engine {
class Json;
}

// Keeps the player's progress: in one encrypted file of this machine, and with the online service. What changed is
// marked dirty; only those sections are packed again, the others are carried over as they are. A section that can't be
// read keeps its text until its owner writes a new one.
class PlayerSaveData final : public engine::Tracked, public SaveChanges {
public:
    PlayerSaveData();
    ~PlayerSaveData();
    // All that the player has gained so far, weighed. Every save carries it: of two saves the one with more counts.
    double m_fOverAllGameProgressionCount = 0;
    static PlayerSaveData* Instance;  // of this run; none in tools and tests without the game's hub

    bool loaded = false;
    bool IsEmpty() const;

    void SetDirty(int dirty, bool bForcedLocal = false, bool bForcedServer = false) override;
    void Save(SaveTo to = SaveTo::Soon) override;
    void LateUpdate();  // each frame: writes what has waited long enough
    void Load();
    void ClearAll(bool bFromServer);
    void RegisterCallbacks();
    void DeRegisterCallbacks();

    bool IsDataBelongsTo(const QV_Player* player) const;
    std::unique_ptr<SyncInfo> GetLocalSyncInfo() const;
    void SyncToServer();
    bool HasMetService() const;  // which of the two saves counts is settled
    bool IsSending() const;
    void Close();                                              // nothing of this run is written any more
    void BecomeAccount();                                      // who has played without one
    static std::string FolderOf(const std::string& userName);  // where he plays on this machine
    static bool GiveBackPlace();  // from a visitor whom an older version let play there; true: all is to be read anew
    // Shows the player how far he was on that day beside how far he is. When he takes it, the game starts over with it.
    void OfferEarlier(const std::string& day, Callback<> taken);
    // His saves that wait on this machine, as when he has taken another one's place for it.
    std::vector<std::string> Others() const;
    void OfferOthers();  // one after the other; when he goes back to one, the game starts over, and this one waits
    static std::optional<engine::Json> GetDictionary(std::string_view data, bool bUnCompress, bool isJsonFormat);
    void OnGetUserSavedDataSuccessEvent(const TextMap& data);

    static void Flush();          // returns when all that was handed to the disk is there
    std::string Trouble() const;  // why the save is not on the disk; empty when it is
    // Neither this machine nor the service has a save that can be read: the player decides how it goes on. False, and
    // no question, in all other cases.
    bool AsksAboutLoss(Callback<> beginAnew);

private:
    struct State;
    std::unique_ptr<State> state_;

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
    // In a place that nothing else takes. Empty, or why it couldn't be: then the other one may not take its place.
    std::string KeepAsOther(const engine::Json& save) const;
    void FollowService();  // the save has grown from the copy there from now on
};
