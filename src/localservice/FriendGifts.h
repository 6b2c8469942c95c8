#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "localservice/ServiceRoutes.h"

// What a player asks his friends for. Each of them gives one unit at most.
namespace localservice {

struct Wish {
    std::string id;
    std::int64_t time = 0;
};
bool HasEnded(const State& state, const Json& request);  // of a friend or a member, as long as the others see it open
std::int64_t PauseOfWishes(const State& state, const std::string& asker);  // seconds until he may ask again
std::string WishFor(State& state, const std::string& asker, const std::string& item, int quantity,
                    std::int64_t seconds);
bool AnswerWish(State& state, const std::string& id, const std::string& giver, bool gives);  // false: it isn't open
std::vector<Wish> WishesFrom(const State& state, const std::string& asker);  // the last one, too, that is over

// From whom the receiver knows. What the service's own players give is counted: their pages tell it.
constexpr const char* GiftsGiven = "gifts";
void GivePresent(State& state, const std::string& receiver, const std::string& item, const std::string& giver);

}  // namespace localservice
