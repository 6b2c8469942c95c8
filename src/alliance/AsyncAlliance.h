#pragma once
#include <memory>
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

namespace engine {
class Json;
}
class QV_Clan;
class QV_User;
struct AllianceServerRespond;

// Between the requests about alliances and the screens, which send them through the online service's topics and hear
// here how they ended.
struct AsyncAlliance {
    MEMBER_ENUM(AllianceAPIs, None, Search, ClanInfo, JoinRequest, LeaveClan, Create, RemoveMember, DeleteClan,
                TransferOwnership, PromoteMember, DemoteMember, RequestJoins, RespondJoins, ServerError, NetworkError,
                Activity, SendItem, ReplyItem, AutoJoined, UpdateClanInfo, GetClanProfileScores, GetProfile)

    // Something that the player asked for is done or refused: whoever shows that we wait for it ends that, and tells
    // him.
    static inline Event<const AllianceServerRespond&> AllianceServerResponseEvent;
    // The player's alliance has changed: he joined or left one, or its texts, members, roles, requests or activities
    // did.
    static inline Event<> OnAllianceChangedEvent;

    static constexpr int defaultSearchcount = 20;  // alliances that one search asks for
    static bool CanAcceptClanJoinRequest();        // the player owns his alliance
    // The number of an alliance's icon, "01" to "132", from its customData; its picture is "Alliance_" and that.
    static std::string ClanIcon(const std::string& customData);
    static constexpr int ICON_COUNT = 132;
    static constexpr const char* IconName = "IconName";  // its key there
};

// How a request about alliances ended.
struct AllianceServerRespond {
    AsyncAlliance::AllianceAPIs apiType = AsyncAlliance::AllianceAPIs::None;
    bool isSuccess = false;
    std::string tag;
    // --- of a success
    std::string name;       // of the alliance or user that it was about
    bool isPlayer = false;  // he himself was removed
    bool isSilent = false;  // nothing is left to say
    // --- of a refusal
    int errorCode = 0;
    std::string error;                            // such as "E_GROUP_NAME_EXISTS"
    std::shared_ptr<const engine::Json> details;  // or none
};
