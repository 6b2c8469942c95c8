#pragma once
#include "engine/desktop/Place.h"

struct QVLocation : engine::Place::Position {
    bool IsKnown() const { return latitude != 0 || longitude != 0; }  // below 0 in the south and in the west
};

// Where the player is: the desktop's location service says it, with his leave, else the game's own service guesses.
class QVLocationManager {
public:
    static void AskForLocation();  // takes some seconds
    static bool IsAsking() { return isAsking; }
    static const QVLocation& GetUserLocation() { return lastKnownLocation; }  // in this run

private:
    static void AskService();
    static void Answer(const QVLocation& found);
    static QVLocation lastKnownLocation;
    static bool isAsking;
};
