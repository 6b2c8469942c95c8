#pragma once
#include <string>

class EventData;

// How far the player's alliance is in a live event, as it was noted last: by the alliance, or in the player's save.
// Empty without an alliance, or when neither knows.
std::string GetLatestClanEventSaveData(const EventData& event);
