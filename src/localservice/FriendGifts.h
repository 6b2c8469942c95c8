#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "localservice/ServiceRoutes.h"

// A player's request for an item. Each friend can give one unit.
namespace localservice {

struct Wish {
    std::string id;
    std::int64_t time = 0;
};
// As in the game, a request can still be answered for some seconds after its time.
bool HasEnded(const State& state, const Json& request);
std::int64_t PauseOfWishes(const State& state, const std::string& asker);  // seconds until the player may ask again
std::string WishFor(State& state, const std::string& asker, const std::string& item, int quantity,
                    std::int64_t seconds);
// False if no friend of the giver has such an open request, or if the giver has answered it already.
bool AnswerWish(State& state, const std::string& id, const std::string& giver, bool gives);
// Includes expired requests.
std::vector<Wish> WishesFrom(const State& state, const std::string& asker);

// The gifts of bots are counted, because their profile pages show the number.
constexpr const char* GiftsGiven = "gifts";
void GivePresent(State& state, const std::string& receiver, const std::string& item, const std::string& giver);

}  // namespace localservice
