#pragma once
#include <cstdint>

#include "online/records/SavedDataCalls.h"
#include "online/service/QV_AsyncTopic.h"

struct OBException;

class QV_AsyncSavedData : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncSavedData> Instance;

    void GetUserSavedData();
    // Calls during a running save are merged and sent after it. If the service refuses that save, because another
    // device has saved since, the game first fetches the newer data.
    void UpdatePlayerSavedData(TextMap data);
    void Carry(const TextMap& data);  // adds texts that the next save will send, without starting one
    bool IsSaveDataBusy() const { return saveBusy_; }
    bool IsAsking() const { return asking_ > 0; }
    const TextMap& SavedData() const { return savedData_; }
    // The newest save that this device knows, as the service counts them. -1 if the service doesn't count.
    std::int64_t SavedRevision() const { return savedRevision_.value_or(-1); }
    void updateDeviceData();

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
    // 0 means that this device knows no revision, so it may save only if the service has no data yet.
    std::optional<std::int64_t> savedRevision_ = 0;
    std::int64_t savedOn_ = 0;  // time of the last save that this device knows, for services that count no revisions
    bool saveBusy_ = false;
    int asking_ = 0;
    std::optional<TextMap> waitingSave_;
};
