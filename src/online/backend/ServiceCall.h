#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"

enum class REQ_TYPE : bool { HTTP_GET, HTTP_POST };
inline constexpr REQ_TYPE GET = REQ_TYPE::HTTP_GET, POST = REQ_TYPE::HTTP_POST;

// What can be asked of the service is a struct, which the client fills and the service's handler reads:
//
//   struct CreditWallet {
//       static constexpr ServiceCall Way{POST, "wallet/{mode}/{id}/credit", "wallet"};
//       using Reply = QV_Wallet;
//       UserId user;
//       Amounts amounts;
//       FIELDS(user, amounts)
//       void Keep(const QV_Wallet& now) const;  // if records of the game follow the answer: before who asked hears it
//   };
//
// Ask.h sends it. "{name}" in the path is the field of that name, the others are sent as a form: lists as JSON, what is
// empty not at all. The fields of a record inside count as the call's own, and so do the entries of a map, which
// therefore stands last. A `Prefix` of the record's or the map's type stands before these names: see OtherUser. A reply
// without the answer counts as lost; where all of it is the answer, without the answer's first field that is no
// std::optional. So does one that `bool IsAnsweredBy(const Reply&) const` denies. `KeepRefusal` is the same as `Keep`
// for what a refusal tells; `std::string Address() const` leads to another service (none: this one), and gets what
// `std::string Body() const` says in place of the fields; `static constexpr int Nothing` is the code of a refusal that
// means an empty answer, and `static constexpr bool NullIsEmpty` takes null for one. A call that names a player is for
// his own game alone, unless it says `static constexpr bool IsPublic = true`.
struct ServiceCall {
    REQ_TYPE type;
    std::string_view path;
    std::string_view answer = {};     // the member of the reply that is the answer; none: all of it
    std::string_view otherwise = {};  // or this one
    bool isAside = false;             // nobody waits for it: it doesn't make the service busy
    int attempts = 0, patience = 0;   // seconds until the next attempt; 0: as for all calls
};
struct Done {  // the answer to a call that asks for nothing
    FIELDS_SOME()
};

struct UserId {
    std::string mode, id;
    FIELDS(mode, id)
};
struct OtherUser : UserId {  // whom a call is about, beside him who asks
    static constexpr std::string_view Prefix = "user:";
};
struct Repeated : std::vector<std::string> {  // sent one by one, each under the field's name
    using vector::vector;
};
struct TextObject : engine::OrderedMap<std::string, std::string> {  // sent as one field, which holds it as JSON
    using OrderedMap::OrderedMap;
};
// By the service's names of the currencies. Sent to the last digit: as floats, large sums would lose some.
using Amounts = engine::OrderedMap<std::string, double>;
