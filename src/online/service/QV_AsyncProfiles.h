#pragma once
#include "online/service/QV_AsyncTopic.h"
#include "online/service/QV_ServerLayer.h"

class QV_User;
struct QV_GameData;

// The public profiles of the player and of others.
class QV_AsyncProfiles : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncProfiles> Instance;

    void GetProfile(Text userName, Tag tag, bool forced = false);  // forced: also when nobody is signed in
    void UpdateProfile(const TextMap& attributes, Tag tag);        // empty: the whole profile
    void UpdateDeviceID(Text deviceId, Text userName, QV_Login_Type type, Tag tag);
    void UpdateUserName(Text newName, Tag tag);
    void UpdateGameData(Tag tag);
    static void FillIdentity(TextMap& attributes);  // with what is played, and on which device
    // Sends what was set on the user. What it was for travels in the tag, so that several may be under way.
    static void SendProfileUpdate(OBUser& user, Text purpose, Tag tag);

    static inline SuccessEvent<Ptr<QV_User>> OnGetProfileSuccessEvent;
    static inline SuccessEvent<Ptr<QV_Player>> OnUpdateProfileSuccessEvent, OnDeleteProfileAttributesSuccessEvent;
    static inline SuccessEvent<Ptr<QV_GameData>> OnUpdateGameDataSuccessEvent;
    static inline SuccessEvent<> OnUpdateDeviceIDSuccessEvent, OnUpdateDisplayNameSuccessEvent;
    static inline SuccessEvent<Text /*new*/, Text /*old*/, bool /*was a guest*/> OnUpdateUserNameSuccessEvent;
    static inline FailureEvent OnGetProfileFailureEvent, OnUpdateProfileFailureEvent,
        OnDeleteProfileAttributesFailureEvent, OnUpdateGameDataFailureEvent, OnUpdateDeviceIDFailureEvent,
        OnUpdateDisplayNameFailureEvent, OnUpdateUserNameFailureEvent;

    void Created() override;

private:
    void OnProfile(Ptr<OBUser> user, Tag tag);
    void OnUpdated(Ptr<OBUser> user, Tag tag);
    void OnRefused(const OBException& error, Tag tag);
};
