#pragma once
#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The data that the members of an alliance share. All members' games load it, so it has only the records that games
// write themselves. A table in SharedRecords.cpp lists them.
namespace localservice {

class Clan;
struct State;

struct SharedForm {
    // "Owner" is the member whose name the key ends with. Members may always delete what nobody needs any more.
    enum Writer { Member, Leader, Owner, Service };
    enum Time { Always, Event, BattleGroup, War };

    std::string_view key;    // "#" stands for a number, and a "*" at the end for any text
    Writer writer;           // who may write it
    Time open;               // while what is open
    std::size_t largest;     // size that plain members may write, in bytes
    bool isCounted = false;  // members can invent any number of such keys, so there is a limit for all together
};

struct SharedKey {
    const SharedForm* form;
    std::vector<std::string> parts;  // what stands for each "#" and "*"; an event's id comes first
    std::string Owner() const { return form->writer == SharedForm::Owner ? parts.back() : ""; }
    bool IsOpponents() const;  // an opponent that members fight together
};
std::optional<SharedKey> ReadSharedKey(std::string_view key);  // null if games don't write such a key

// Whether a record with this key can be written now. `owner` is the account that the record is about.
bool IsOpen(const State& state, const Clan& clan, const SharedKey& key, const std::string& owner);
// The full health of the opponent that the record is about; 0 if the service doesn't know it.
double HealthOf(const State& state, const Clan& clan, const SharedKey& key);
// Removes the oldest records if members have written too many of a kind that has no other limit.
void LimitShared(State& state, const Clan& clan);
// Frees the places in battle groups that a leaving member hasn't used.
void LeaveBattleGroups(State& state, const Clan& clan, const std::string& member);
// Removes what games don't write. Older versions of the service have accepted it.
void RemoveUnknownShared(State& state);

}  // namespace localservice
