#pragma once
#include <cstdint>

#include "online/clan/ClanTopic.h"

class QV_ClanActivities;
class QV_ClanActivity;
class QV_ClanActivityItemRequested;
class QV_Item;
class QV_User;
struct OBActivityRecord;
enum class ActivityType : int;

// What happens in the player's alliance: asked for every few seconds while he is a member, and posted. Members ask each
// other for items through it, and give.
class QV_AsyncClanActivities : public ClanTopic {
public:
    static inline Ref<QV_AsyncClanActivities> Instance;

    // --- the feed, into the alliance's `activities`. It begins with the membership.
    void FetchNextClanActivities(Tag tag);   // at once
    static void PauseClanActivityPolling();  // during a fight
    void ResumeClanActivityPolling();
    static inline bool IsActivitiesPolledOnce = false;  // since the player is a member
    static inline SuccessEvent<Ptr<QV_ClanActivities>, const List<QV_ClanActivity>& /*new ones*/>
        OnClanActivitiesReceived;

    void PostClanActivity(ActivityType type, Text customData, Tag tag);
    void PostClanActivity(ActivityType type, const TextMap& data, Tag tag);

    // --- items that members ask for and give
    void SendItemRequests(Ptr<QV_Item> item, std::int64_t expirySeconds, Tag tag);
    // One unit. The tag is the present's own: sent again with it, it is given once.
    void ReplyItemRequest(Text requestId, Text itemId, Tag tag);
    static inline SuccessEvent<Ptr<QV_Item>> OnSendItemRequestsSuccessEvent, OnReplyItemRequestSuccessEvent;
    static inline RefusedEvent OnSendItemRequestsFailureEvent;
    static inline FailureEvent OnReplyItemRequestFailureEvent;
    static inline SuccessEvent<Ptr<QV_ClanActivity>, Ptr<QV_User>, int /*quantity*/> OnClanDonationRequestReceived,
        OnClanDonationReceived;                                                          // by others; by the player
    static inline Event<const List<QV_ClanActivity>&> OnClanMissedDonationNotification;  // given while he was away

    void Created() override;

private:
    friend class QV_AsyncClan;
    void Start();  // the player is a member now
    void SignedOut() override { Stop(); }
    void Stop();
    void BrokenOff(const OBException& error, const QV_Route& route) override;
    void OnActivities(const OBClan& clan, const std::vector<OBActivityRecord>& records, Tag tag);
    void ActOn(QV_Clan& clan, Tag tag);

    bool isFetching_ = false;  // a page that somebody waits for
};
