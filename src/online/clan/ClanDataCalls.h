#pragma once
#include <algorithm>
#include <cstdint>
#include <optional>
#include <vector>

#include "online/backend/OBAppState.h"
#include "online/backend/OBException.h"
#include "online/backend/ServiceCall.h"
#include "online/clan/QV_ClanLocks.h"
#include "online/clan/QV_ClanWallet.h"
#include "online/records/QV_Types.h"

// Calls about the data that all members of an alliance share, and about the locks that protect them.

struct GetClanSavedData {
    static constexpr ServiceCall Way{GET, "storage/groups/clan/{clanId}/latest", "states"};
    static constexpr int Nothing = -130001;  // error code: no data were saved yet
    static constexpr std::string_view NothingInWords = "E_STORAGE_NO_STATE";
    using Reply = std::vector<OBAppStateEntry>;
    std::string clanId;
    UserId user;
    std::vector<std::string> keys;                               // empty: all
    static inline int count = 0;                                 // number of changes that this game has written
    static inline engine::OrderedMap<std::string, int> changes;  // for each key, what `count` was after its last change
    int asked = count;
    FIELDS_SOME(clanId, user, keys)
    static GetClanSavedData Own(const std::vector<std::string>& keys = {});
    static bool HasKeys(const std::vector<OBAppStateEntry>& told) {
        return std::ranges::none_of(told, &std::string::empty, &OBAppStateEntry::key);
    }
    bool IsAnsweredBy(const Reply& now) const { return HasKeys(now); }
    void Keep(const Reply& now) const;
};

struct UpdateClanSavedData {
    static constexpr ServiceCall Way{POST, "storage/groups/clan/{clanId}/latest"};
    struct Reply {
        std::vector<OBAppStateEntry> updated_states;
        std::vector<std::string> deleted_keys;
        std::optional<QV_ClanWallet> updated_wallet;
        FIELDS(updated_states, deleted_keys, updated_wallet)
    };
    std::string clanId;
    UserId user;
    OBAppState data;
    Amounts cost;  // the alliance's wallet pays it in the same step; if it can't, nothing is changed
    FIELDS(clanId, user, data, cost)
    UpdateClanSavedData(std::string clanId = "", UserId user = {}, const TextMap& changes = {}, Amounts cost = {});
    static UpdateClanSavedData Own(const TextMap& data, const Amounts& cost = {});  // an empty value deletes its key
    bool IsAnsweredBy(const Reply& now) const { return GetClanSavedData::HasKeys(now.updated_states); }
    void Keep(const Reply& now) const;
};

// A lock has a key of its own, which needn't be a key of the data, and ends by itself.
struct AcquireClanLock {
    static constexpr ServiceCall Way{POST, "storage/groups/clan/{clanId}/lock"};
    struct Reply {
        OBClanLock lock_time;
        bool new_lock = false;
        FIELDS(lock_time, new_lock)
    };
    std::string clanId;
    UserId user;
    std::string key;
    std::int64_t timeout = 60;  // seconds
    FIELDS(clanId, user, key, timeout)
    static AcquireClanLock Own(const std::string& key, std::int64_t seconds);  // less than 30 seconds become 60
    void Keep(const Reply& now) const;
    void KeepRefusal(const OBException& error) const;  // the refusal names the member who holds the lock
    static bool IsTaken(const OBException& error) {
        return error.err_code == -140011 || error.err_str == "E_GROUP_STATE_LOCK_FAILED";
    }
};
struct ReleaseClanLock {
    static constexpr ServiceCall Way{POST, "storage/groups/clan/{clanId}/unlock"};
    using Reply = Done;
    std::string clanId;
    UserId user;
    std::string key;
    FIELDS(clanId, user, key)
    static ReleaseClanLock Own(const std::string& key);
    void KeepRefusal(const OBException& error) const;
};
