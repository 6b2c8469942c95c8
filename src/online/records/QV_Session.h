#pragma once
#include <cstdint>
#include <string>

#include "online/records/QV_Person.h"
#include "online/records/QV_Types.h"

namespace engine {
class Json;
class JsonReader;
struct JsonNode;
}  // namespace engine
class QV_League;
class QV_User;

// One side of a fight between players.
struct QV_SessionUserInfo : QV_Person {
    double score = 0;
    QV_Session_State state = QV_Session_State::None;

    std::string DisplayName() const;  // the service's own players go by their first names
};

// One fight between the player and another, as the player's history shows it. "From" is who fought it, "to" who was
// fought against; the player may be either.
class QV_Session {
public:
    std::string id;
    std::string userName;        // whose history it stands in
    std::int64_t updatedOn = 0;  // its start, seconds since 1970
    std::string gameType, leagueName, leagueId, group, customData;
    bool bRevengeLooping = false;                  // a won revenge opens the next
    bool bTempSession = false;                     // stays out of the history
    QV_Result_Type result = QV_Result_Type::None;  // the player's
    std::string winner, winnerName;                // none in a tie
    QV_SessionUserInfo from, to;
    std::string revengeSessionId;  // the fight that this one avenges
    std::string creator, creator_name;

    const QV_SessionUserInfo& UserInfo() const { return to.userName == userName ? to : from; }
    const QV_SessionUserInfo& OppnInfo() const { return from.userName == userName ? to : from; }
    const std::string& OppnName() const { return OppnInfo().userName; }
    QV_Result_Type UserResult() const { return ResultOf(UserInfo()); }
    QV_Result_Type OppnResult() const { return ResultOf(OppnInfo()); }
    QV_Session_State state() const { return from.userName == userName ? from.state : to.state; }
    bool CanTakeRevenge() const { return state() == QV_Session_State::CanTakeRevenge; }
    bool IsRevengeTaken() const;

    // The player against another, to be filled with what has come of it. Somebody who takes revenge names the fight
    // that he has lost. None against himself, nobody, or while nobody is signed in.
    static Ptr<QV_Session> Create(const QV_User& opponent, Ptr<QV_Session> revenge = {}, Ptr<QV_League> league = {});
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);  // an entry of the player's history
    static Ptr<QV_Session> FromNotice(const engine::Json& custom);            // that another has fought, or begun
    // What the other side, and this player's other devices, read back from the fight. It is never sent or kept whole.
    TextMap Attached() const;

private:
    QV_Result_Type ResultOf(const QV_SessionUserInfo& side) const;
    void ReadAttached(const std::string& key, const std::string& value);
};
