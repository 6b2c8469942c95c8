#pragma once
#include <cstdint>

#include "online/records/SavedDataCalls.h"
#include "online/service/QV_AsyncTopic.h"

struct OBException;

// What the player saves on the service: texts by key. The service keeps all of them, and a copy is here.
class QV_AsyncSavedData : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncSavedData> Instance;

    void GetUserSavedData();
    // While one is under way, the newest other waits; none is lost. Refused when another device has saved meanwhile.
    void UpdatePlayerSavedData(TextMap data);
    void Carry(const TextMap& data);  // goes out with the next save
    bool IsSaveDataBusy() const { return saveBusy_; }
    bool IsAsking() const { return asking_ > 0; }  // what the service has
    const TextMap& SavedData() const { return savedData_; }
    std::int64_t SavedRevision() const { return savedRevision_.value_or(-1); }  // of the service's copy, as known here
    void updateDeviceData();                                                    // the player plays on this device now

    static inline Event<const TextMap& /*empty: nothing was saved yet*/> OnGetUserSavedDataSuccessEvent;
    static inline Event<const OBException&> OnGetUserSavedDataFailureEvent;
    static inline Event<> OnUpdatePlayerSavedDataSuccessEvent, OnUpdatePlayerSavedDataFailureEvent;

    void Created() override;

private:
    void SignedOut() override;
    void Follow(const GetSavedData::Reply& saved);
    void OnSaved(const OBException* refusal);
    void QVPlugin_SetData(const TextMap& data);
    TextMap QVPlugin_GetData() const;

    TextMap savedData_;
    // Of the state that this device knows. Until it has heard of one, it may only write where there is none.
    std::optional<std::int64_t> savedRevision_ = 0;
    std::int64_t savedOn_ = 0;  // for services that count no revisions
    bool saveBusy_ = false;
    int asking_ = 0;
    std::optional<TextMap> waitingSave_;
};
