#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Fields.h"
#include "engine/base/JsonForward.h"
#include "online/records/QV_Person.h"
#include "online/records/QV_Types.h"

class QV_League;
class QV_User;

struct QV_SessionUserInfo : QV_Person {
    double score = 0;
    QV_Session_State state = QV_Session_State::None;

    std::string DisplayName() const;  // bots are shown under their first names
};

// One fight between the player and another. `from` is the attacker and `to` the defender. The player may be either.
class QV_Session {
public:
    std::string id;
    std::string userName;        // the player whose history has the fight
    std::int64_t updatedOn = 0;  // when the service was told of the fight, in seconds since 1970
    std::string gameType, leagueName, leagueId, group, customData;
    bool bRevengeLooping = false;
    bool bTempSession = false;  // the fight enters neither player's history; only its result and its points count
    QV_Result_Type result = QV_Result_Type::None;  // the player's own result
    std::string winner, winnerName;                // empty after a tie
    QV_SessionUserInfo from, to;
    std::string revengeSessionId;  // the fight that this one avenges
    std::string creator, creator_name;
    // The texts that are attached to the fight, by the service's names.
    FIELDS_SOME(revengeSessionId, CALLED(user_customData) from.customData, CALLED(oppn_customData) to.customData,
                gameType, leagueName, leagueId, group, customData, winner, CALLED(fromPicUrl) from.picUrl,
                CALLED(toPicUrl) to.picUrl)

    const QV_SessionUserInfo& UserInfo() const { return to.userName == userName ? to : from; }
    const QV_SessionUserInfo& OppnInfo() const { return from.userName == userName ? to : from; }
    const std::string& OppnName() const { return OppnInfo().userName; }
    QV_Result_Type UserResult() const { return ResultOf(UserInfo()); }
    QV_Session_State state() const { return from.userName == userName ? from.state : to.state; }
    bool CanTakeRevenge() const { return state() == QV_Session_State::CanTakeRevenge; }
    bool IsRevengeTaken() const;

    // A new fight of the player against another. `revenge` is the lost fight that it avenges. Returns null if the
    // player isn't signed in, or if `opponent` is no other user.
    static Ptr<QV_Session> Create(const QV_User& opponent, Ptr<QV_Session> revenge = {}, Ptr<QV_League> league = {});
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
    // Reads a notice about a fight that another player has begun. Null if it can't be read.
    static Ptr<QV_Session> FromNotice(const engine::Json& custom);
    TextMap Attached() const;

private:
    QV_Result_Type ResultOf(const QV_SessionUserInfo& side) const;
    void ReadAttached(const std::string& key, const std::string& value);
};
