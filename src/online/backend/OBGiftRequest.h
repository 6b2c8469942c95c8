#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Ptr.h"
#include "online/backend/BackendEvent.h"

class OBUser;

// A member asks his alliance for units of an item; others give some of them.
struct OBGiftRequest {
    std::string request_id;
    Ptr<OBUser> sender;  // who asks
    std::string item;    // its id
    std::int64_t quantity = 0;
    std::int64_t expires_on = 0;  // seconds since 1970; 0: never

    // Both return at once; outcomes come as the events below, with the tag.
    static void Ask(Ptr<OBUser> sender, const std::string& item, std::int64_t quantity, std::int64_t lifetimeSeconds,
                    const std::string& tag);
    // Gives `quantity` of what is asked for here: its id and item say enough. The tag is the present's own: sent again
    // with it, it is given once.
    void Give(Ptr<OBUser> giver, std::int64_t quantity, const std::string& tag) const;
};

namespace Events {
struct Gifts {
    static inline Answer<const OBGiftRequest&> OnNewGiftRequestSuccess;
    static inline Answer<const OBGiftRequest&, std::int64_t /*given*/> OnGiftReplySuccess;
    static inline Refusal OnNewGiftRequestFailed, OnGiftReplyFailed;
};
}  // namespace Events
