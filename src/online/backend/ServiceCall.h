#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"

enum class REQ_TYPE : bool { HTTP_GET, HTTP_POST };
inline constexpr REQ_TYPE GET = REQ_TYPE::HTTP_GET, POST = REQ_TYPE::HTTP_POST;

// Each call to the service is a struct. The client fills it, and the local service reads it:
//
//   struct CreditWallet {
//       static constexpr ServiceCall Way{POST, "wallet/{mode}/{id}/credit", "wallet"};
//       using Reply = QV_Wallet;
//       UserId user;
//       Amounts amounts;
//       FIELDS(user, amounts)
//       void Keep(const QV_Wallet& now) const;  // optional: updates the game's records before the caller hears it
//   };
//
// How the fields travel:
// - "{name}" in the path stands for the field of that name. The other fields are sent as a form: lists as JSON, empty
//   fields not at all.
// - The fields of a nested record and the entries of a map count as the call's own fields. A map stands last, as it
//   takes all fields that are left. If the record's or map's type has a `Prefix`, it is put before these names.
//
// A reply counts as lost if it lacks the member that `Way` names as the answer. Where the whole reply is the answer, it
// counts as lost without its first field that isn't a std::optional.
//
// What else a call can declare:
// - bool IsAnsweredBy(const Reply&) const: false if the reply doesn't fit the question. It then counts as lost, too.
// - void KeepRefusal(const OBException&) const: like `Keep`, for a refused call.
// - std::string Address() const: the address of another service.
// - std::string Body() const: the text to send in place of the fields.
// - static constexpr int Nothing: the code of a refusal that means an empty answer.
// - static constexpr bool NullIsEmpty = true: null is an empty answer.
// - static constexpr bool IsPublic = true: other players may make the call, too. Without it, the local service accepts
//   a call that names a player only from that player.
struct ServiceCall {
    REQ_TYPE type;
    std::string_view path;
    std::string_view answer = {};     // name of the reply's member that is the answer; empty: the whole reply
    std::string_view otherwise = {};  // another name that the member `answer` may have
    bool inBackground = false;        // doesn't count as a request that the player waits for
    int attempts = 0, patience = 0;   // number of attempts, and seconds until the next one; 0: as for all calls
};
struct Done {
    FIELDS_SOME()
};

struct UserId {
    std::string mode, id;
    FIELDS(mode, id)
};
struct OtherUser : UserId {  // the user whom a call is about, if that isn't the caller
    static constexpr std::string_view Prefix = "user:";
};
struct Repeated : std::vector<std::string> {  // sent one by one, each under the field's name
    using vector::vector;
};
struct TextObject : engine::OrderedMap<std::string, std::string> {  // sent as one field that holds the map as JSON
    using OrderedMap::OrderedMap;
};
// Amounts by the service's names, mostly of currencies.
using Amounts = engine::OrderedMap<std::string, double>;
