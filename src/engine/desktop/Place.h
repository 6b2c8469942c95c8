#pragma once
#include <functional>
#include <optional>

// Finds out where the machine is, by the desktop's location service, which can ask the player for permission.
namespace engine::Place {

struct Position {
    double latitude = 0, longitude = 0;  // degrees
    double accuracy = 0;                 // metres
};

// Calls `answer` once on the main thread, after about 10 seconds at most. Null if no position was found, for example
// without permission.
void Find(std::function<void(std::optional<Position>)> answer);

double Kilometres(const Position& from, const Position& to);  // along the surface of the earth

}  // namespace engine::Place

namespace Place = engine::Place;
