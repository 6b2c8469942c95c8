#pragma once
#include <functional>
#include <optional>

// Where the machine stands, by the desktop's location service. The desktop asks the player for his leave itself.
namespace engine::Place {

struct Position {
    double latitude = 0, longitude = 0;  // degrees
    double accuracy = 0;                 // metres
};

// Answers once on the main thread, after 10 seconds or so at most; with nothing where there is no such service, or no
// leave.
void Find(std::function<void(std::optional<Position>)> answer);

double Kilometres(const Position& from, const Position& to);  // the shortest way over the globe

}  // namespace engine::Place

namespace Place = engine::Place;
