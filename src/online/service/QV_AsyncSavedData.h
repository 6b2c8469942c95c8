#pragma once
#include <cstdint>
#include <memory>

#include "online/service/QV_AsyncTopic.h"

class QV_User;
struct OBAppState;

// What games save on the service: texts by key, of which the service keeps a whole copy. One of the player's is here
// too.
class QV_AsyncSavedData : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncSavedData> Instance;

    void GetUserSavedData(Text userName, std::vector<std::string> keys, Text version, Tag tag);
    // While one is under way, the newest other waits; none is lost. Refused when another device has saved meanwhile.
    void UpdatePlayerSavedData(TextMap data, bool overWriteAll, Tag tag);
    bool IsSaveDataBusy() const { return saveBusy_; }
    const TextMap& SavedData() const { return savedData_; }
    std::int64_t SavedRevision() const { return savedRevision_; }  // of the service's copy that is known here
    void updateDeviceData();                                       // the player plays on this device now

    static inline SuccessEvent<Ptr<QV_User>, const TextMap&, Text /*version*/> OnGetUserSavedDataSuccessEvent;
    static inline SuccessEvent<Ptr<QV_User>, const TextMap&> OnUpdatePlayerSavedDataSuccessEvent;
    static inline FailureEvent OnGetUserSavedDataFailureEvent, OnUpdatePlayerSavedDataFailureEvent;

    void Created() override;

private:
    struct WaitingSave {
        TextMap data;
        bool overWriteAll;
        std::string tag;
    };
    void SignedOut() override;
    void BrokenOff(const OBException& error, const QV_Route& route) override;
    void OnStateRetrieved(Ptr<OBUser> user, Text version, const OBAppState& state, Tag tag);
    void OnStateUpdated(Ptr<OBUser> user, const OBAppState& state, Tag tag);
    void EndSave();
    void QVPlugin_SetData(const TextMap& data);
    TextMap QVPlugin_GetData() const;

    TextMap savedData_;
    std::int64_t savedOn_ = 0;
    // Of the state that this device knows. Until it has heard of one, it may only write where there is none.
    std::int64_t savedRevision_ = 0;
    bool saveBusy_ = false;
    std::unique_ptr<WaitingSave> waitingSave_;
};
