#pragma once
#include <string>

#include "engine/net/Http.h"

class EventData;

// How the sponsor reaches a player who takes part. It goes to the league service alone, and into no log.
struct SponsorContact {
    std::string name, email, phone;
};

// What the league service is told about a sponsored versus event.
namespace SponsoredEvent {

HttpRequest SignUp(const EventData& event, const SponsorContact& contact);
HttpRequest Progress(const EventData& event);  // after each fight
bool IsAccepted(const HttpReply& reply);

}  // namespace SponsoredEvent
