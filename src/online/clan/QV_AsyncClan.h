#pragma once
#include <optional>

#include "online/clan/ClanTopic.h"

class QV_Clan;
class QV_ClanInvite;
class QV_ClanInvites;
struct OBNotificationMessage;

// Alliances in the online service: to find one, found one or join it, and the player's own, QV_AsyncMultiplayer::Clan.
// Its members, shared data, treasury and activities have topics of their own beside this one.
class QV_AsyncClan : public ClanTopic {
public:
    static inline Ref<QV_AsyncClan> Instance;

    // --- finding one
    // A value may begin with > < >= <= = or ~= (contains): {"name", "~=wolf"}, {"member_count", "<50"}.
    void SearchClans(const TextMap& queries, std::optional<int> limit, int startIndex, Tag tag);
    void GetClanInfo(Text clanId, bool withMembers, Tag tag);  // told once the members are there, too
    static inline SuccessEvent<const List<QV_Clan>&> OnSearchClansSuccessEvent;
    static inline FailureEvent OnSearchClansFailureEvent;
    static inline SuccessEvent<Ptr<QV_Clan>> OnClanInfoSuccessEvent;
    static inline FailureEvent OnClanInfoFailureEvent;

    // --- becoming a member. An open alliance takes the player in at once, a closed one after a member's answer.
    void CreateClan(const TextMap& attributes, Tag tag);  // "name", "description", "membership", "tag", "country", ...
    void SendClanJoinRequest(Ptr<QV_Clan> clan, ::ClanRole role, Text inviteId, Tag tag);
    void GetPendingClanInvites(Tag tag);
    static inline SuccessEvent<Ptr<QV_Clan>> OnCreateClanSuccessEvent;
    static inline RefusedEvent OnCreateClanFailureEvent;
    static inline SuccessEvent<Ptr<QV_Clan>, bool /*a member has to let him in*/> OnClanJoinRequestSuccessEvent;
    static inline FailureEvent OnClanJoinRequestFailureEvent;
    static inline Event<Ptr<QV_Clan>> OnClanJoinRequestRejected;
    static inline SuccessEvent<Ptr<QV_ClanInvites>, const List<QV_ClanInvite>& /*new or changed*/>
        OnGetPendingClanInvitesSuccessEvent;
    static inline FailureEvent OnGetPendingClanInvitesFailureEvent;

    // --- the player's own changes: by his own doing or by others'
    static inline SuccessEvent<Text /*name*/, Text /*id*/> OnPlayerJoinedClanEvent, OnPlayerLeftClanEvent;
    static inline Event<const QV_Clan&> OnClanResetEvent;  // the service has ended the player's membership
    static inline SuccessEvent<Ptr<QV_Clan>> OnClanAutoJoinedSuccessEvent;  // taken in, or let in; not by founding it

    // --- changing and leaving it
    void UpdateClan(const TextMap& attributes, Tag tag);
    void UpdateClanExistingEventsData(Tag tag);  // how far it is in live events, as the player's record has it
    void LeaveClan(Tag tag);
    void DeleteClan(bool forced, Tag tag);  // its owner may
    static inline SuccessEvent<Ptr<QV_Clan>> OnClanUpdateSuccessEvent;
    static inline RefusedEvent OnClanUpdateFailureEvent;
    static inline SuccessEvent<const TextMap&> OnUpdateClanExistingEventsDataSuccessEvent;
    static inline FailureEvent OnUpdateClanExistingEventsDataFailureEvent;
    static inline SuccessEvent<> OnLeaveClanSuccessEvent;
    static inline FailureEvent OnLeaveClanFailureEvent, OnDeleteClanFailureEvent;
    static inline SuccessEvent<Text /*name*/, Text /*id*/> OnDeleteClanSuccessEvent;
    static inline Event<Text /*name*/, Text /*id*/, Text /*owner*/> OnClanDissolvedEvent;

    void Created() override;

private:
    friend class QV_AsyncClanMembers;
    struct Membership {
        std::string id, name;
    };
    void SignedOut() override;
    Ptr<QV_Clan> Refresh(Ptr<OBClan> clan);  // the record of it: the player's own, brought up to date, or a new one
    void FollowMembership(Tag tag, bool isFounder = false);  // after whatever may have changed it
    void Begin(Tag tag, bool isFounder);
    void End(Tag tag);              // the player is out of it, as the service says
    void DoubtMembership(Tag tag);  // the members' list lacks the player
    void NoteMembership();          // in the profile, for others to see
    void NoteLeft(Text clanId, std::int64_t when);
    void OnJoined(const OBClan& clan, Text waitingRequest, Tag tag);
    void OnNotice(const OBNotificationMessage& message);
    void OnRemoved(const engine::Json& notice);

    Membership known_;     // as it was told last
    Ptr<QV_Clan> wanted_;  // that the player last asked to take him in
    std::string doubted_;  // the alliance whose members' list lacks him
    std::string noted_;    // what the profile says
    bool changesEvents_ = false;
};
