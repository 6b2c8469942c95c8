#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Dates.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class OBClan;
class OBInventory;
class OBTimer;
class OBUser;
class OBUserInventory;
struct ChatConnectionInfo;
struct LBEntry;
struct OBActivityRecord;
struct OBAppState;
struct OBClanLock;
struct OBClanMember;
struct OBClanMembershipRequest;
struct OBClanRole;
struct OBException;
struct OBGiftRequest;
struct OBGroupInvite;
struct OBHistoryRecord;
struct OBInventoryItem;
struct OBLeaderboard;
struct OBLeague;
struct OBLeagueSegmentInfo;
struct OBNotificationMessage;
struct OBProfileScores;
struct OBSession;
struct OBUserInventoryItem;
struct OBWallet;

namespace Events {
#define FACADE(name) struct name {
#define FAILED(facade, name) static Event<const OBException&, const std::string& /*tag*/> name;
#define CALL(facade, answered, refused, ...)                                      \
    static Event<__VA_ARGS__ __VA_OPT__(, ) const std::string& /*tag*/> answered; \
    FAILED(facade, refused)
#define END_FACADE \
    }              \
    ;
#include "online/backend/BackendEvents.list"
#undef FACADE
#undef CALL
#undef FAILED
#undef END_FACADE
}  // namespace Events
