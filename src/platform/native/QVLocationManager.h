#pragma once
#include "engine/desktop/Place.h"

struct QVLocation : engine::Place::Position {
    // 0, 0 stands for "unknown"; real coordinates can be negative.
    bool IsKnown() const { return latitude != 0 || longitude != 0; }
};

// Asks the desktop's location service, or else the game's own service, which can only guess.
class QVLocationManager {
public:
    static void AskForLocation();
    static bool IsAsking() { return isAsking; }
    static const QVLocation& GetUserLocation() { return lastKnownLocation; }  // the last result since the game's start

private:
    static void AskService();
    static void Answer(const QVLocation& found);
    static QVLocation lastKnownLocation;
    static bool isAsking;
};
