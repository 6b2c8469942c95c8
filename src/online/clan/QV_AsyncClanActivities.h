#pragma once
#include <cstdint>

#include "online/service/QV_AsyncTopic.h"

class QV_ClanActivities;
class QV_ClanActivity;
class QV_ClanActivityItemRequested;
class QV_Item;
class QV_User;
enum class ActivityType : int;

// What happens in the player's alliance: asked for every few seconds while he is a member, and posted. Members ask each
// other for items through it, and give.
class QV_AsyncClanActivities : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncClanActivities> Instance;

    // --- the feed, into the alliance's `activities`. It begins with the membership.
    void FetchNextClanActivities(Tag tag);  // at once
    void PauseClanActivityPolling();        // during a fight
    void ResumeClanActivityPolling();
    static inline bool IsActivitiesPolledOnce = false;  // since the player is a member
    static inline SuccessEvent<Ptr<QV_ClanActivities>, const List<QV_ClanActivity>& /*new ones*/>
        OnClanActivitiesReceived;

    void PostClanActivity(ActivityType type, Text customData, Tag tag);
    void PostClanActivity(ActivityType type, const TextMap& data, Tag tag);

    // --- items that members ask for and give
    void SendItemRequests(Ptr<QV_Item> item, std::int64_t expirySeconds, Tag tag);
    void ReplyItemRequest(Ptr<QV_Item> item, Ptr<QV_ClanActivityItemRequested> request, Tag tag);
    static inline SuccessEvent<Ptr<QV_Item>> OnSendItemRequestsSuccessEvent, OnReplyItemRequestSuccessEvent;
    static inline Event<int /*code*/, Text, std::shared_ptr<const engine::Json> /*details, or none*/, Tag>
        OnSendItemRequestsFailureEvent;
    static inline FailureEvent OnReplyItemRequestFailureEvent;
    static inline SuccessEvent<Ptr<QV_ClanActivity>, Ptr<QV_User>, int /*quantity*/> OnClanDonationRequestReceived,
        OnClanDonationReceived;                                                          // by others; by the player
    static inline Event<const List<QV_ClanActivity>&> OnClanMissedDonationNotification;  // given while he was away
};
