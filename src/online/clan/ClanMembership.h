#pragma once
#include <cstdint>

#include "online/service/QV_AsyncTopic.h"

namespace engine {
class Json;
}
class QV_Clan;
class QV_ClanJoinRequest;
class QV_User;
struct OBNotificationMessage;

// Follows the player into an alliance and out of it, by his own doing or by others': his record, what his profile tells
// of it, the alliance's feed. What can be asked about alliances stands in ClanCalls.h and ClanMemberCalls.h.
class ClanMembership : public QV_AsyncTopic {
public:
    static inline Ref<ClanMembership> Instance;

    static inline Event<Ptr<QV_Clan>, bool /*he has founded it*/> OnPlayerJoinedClanEvent;
    static inline Event<Text /*its name*/> OnPlayerLeftClanEvent;
    static inline Event<const QV_Clan&> OnClanResetEvent;  // the service has ended the player's membership
    static inline Event<> OnClanMembersEvent;              // those of the player's alliance were listed
    static inline Event<> OnClanInfoEvent;                 // what it says of itself was asked for
    static inline Event<const List<QV_ClanJoinRequest>& /*new ones*/,
                        const List<QV_ClanJoinRequest>& /*that wait no longer*/>
        OnClanJoinRequestsEvent;

    // --- what others have done, by notice
    static inline Event<Ptr<QV_Clan>> OnClanJoinRequestRejected;
    static inline Event<const QV_Clan&> OnClanDissolvedEvent;
    static inline Event<Text /*its name*/, Text /*its id*/, Ptr<QV_User> /*by whom*/> OnPlayerKickedEvent;

    // --- for the calls about alliances
    void Follow(bool isFounder = false);  // after whatever may have changed the membership
    void End(Text clanId);                // the player is out of it, as the service says
    void Left(Text clanId, std::int64_t when);
    void Doubt();                       // the members' list lacks the player
    void Trust() { doubted_.clear(); }  // it has him
    void NoteMembership();              // in the profile, for others to see
    void LookUp();                      // he has come into one, as he hears: his profile names it

    void Created() override;

private:
    void SignedOut() override;
    void Begin(bool isFounder);
    void OnNotice(const OBNotificationMessage& message);
    void OnLeft(const engine::Json& notice);
    void OnRemoved(const engine::Json& notice);
    void SaveLeft();

    std::string knownId_, knownName_;  // the alliance that was told last
    std::string doubted_;              // the one whose members' list lacks him
    std::string noted_;                // what the profile says
};
