#pragma once
#include "online/clan/ClanTopic.h"

class QV_Clan;
class QV_ClanJoinRequest;
class QV_ClanJoinRequests;
class QV_User;
struct OBClanMember;
struct OBClanMembershipRequest;

// Who is in an alliance, and what those who lead it may do with members, requests and invitations.
class QV_AsyncClanMembers : public ClanTopic {
public:
    static inline Ref<QV_AsyncClanMembers> Instance;

    // --- the members
    void GetClanMembers(bool forced, Tag tag);        // of the player's alliance; not forced: not again within 5 s
    void GetClanMembers(Ptr<QV_Clan> clan, Tag tag);  // of any
    static inline SuccessEvent<Ptr<QV_Clan>, const List<QV_User>&> OnClanListMembersSuccessEvent;
    static inline FailureEvent OnClanListMembersFailureEvent;

    // --- their roles
    void PromoteClanMember(Text userName, ::ClanRole newRole, Tag tag);
    void DemoteClanMember(Text userName, ::ClanRole newRole, Tag tag);
    void TransferClanOwnership(Text userName, ::ClanRole ownRoleThen, Tag tag);
    void RemoveClanMember(Text userName, Tag tag);
    static inline SuccessEvent<Ptr<QV_User>> OnClanPromotionSuccessEvent, OnClanDemotionSuccessEvent,
        OnClanTransferOwnershipSuccessEvent, OnRemoveClanMemberSuccessEvent;
    static inline FailureEvent OnClanPromotionFailureEvent, OnClanDemotionFailureEvent,
        OnClanTransferOwnershipFailureEvent, OnRemoveClanMemberFailureEvent;
    static inline Event<Text /*clan name*/, Text /*clan id*/, Text /*user*/, Text /*by whom*/> OnClanMemberKickedEvent;

    // --- who wants to come, and who is asked to
    void GetClanJoinRequests(Tag tag);  // into the alliance's `requests`
    void RespondClanJoinRequests(::ClanRole acceptedRole, const List<QV_ClanJoinRequest>& accepted,
                                 const List<QV_ClanJoinRequest>& rejected, Tag tag);
    void SendClanInvites(const List<QV_User>& users, Tag tag);
    static inline SuccessEvent<Ptr<QV_ClanJoinRequests>, const List<QV_ClanJoinRequest>& /*new ones*/>
        OnClanListJoinRequestsSuccessEvent;
    static inline SuccessEvent<Ptr<QV_ClanJoinRequests>, const List<QV_ClanJoinRequest>& /*accepted*/,
                               const List<QV_ClanJoinRequest>& /*rejected*/>
        OnClanRespondJoinRequestsSuccessEvent;
    static inline SuccessEvent<const List<QV_User>&> OnClanInviteSentSuccessEvent;
    static inline FailureEvent OnClanListJoinRequestsFailureEvent, OnClanRespondJoinRequestsFailureEvent,
        OnClanInviteSentFailureEvent;

    void Created() override;

private:
    void SignedOut() override;
    void BrokenOff(const OBException& error, const QV_Route& route) override;
    void ChangeRole(void (OBClan::*change)(Ptr<OBUser>, Text, Tag), Text userName, ::ClanRole newRole, Tag tag);
    void OnMembers(Ptr<OBClan> clan, const std::vector<OBClanMember>& members, Tag tag);
    void OnAnswered(const OBClan& clan, const std::vector<OBClanMembershipRequest>& failed);
    void RosterChanged(Text toldUser = "");  // here: the list is asked for, and other devices are told

    double listedAt_ = 0;                           // running time
    ::ClanRole ownRoleThen_ = ::ClanRole::none;     // after the transfer under way
    List<QV_ClanJoinRequest> accepted_, rejected_;  // in the answer under way
    List<QV_User> invited_;
};
