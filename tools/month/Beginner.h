#pragma once
#include <atomic>
#include <cstdint>
#include <string>

#include "engine/base/Random.h"
#include "localservice/LocalService.h"

// A simulated new player, who plays the game with the keys, including the lessons. The beginner stops after too many
// defeats in a row, when no way leads to a next fight, or after an evening.
class Beginner {
public:
    Beginner(unsigned seed, int fights, std::string results);
    ~Beginner();
    bool Live();  // false if the game doesn't start
    static void PrintMostLost(const std::string& results);

private:
    static constexpr int Evening = 12;  // fights
    unsigned seed_;
    std::atomic<std::int64_t> now_;
    LocalService service_;
    engine::Random chance_;
    int most_;
    bool isPatient_;
    std::string results_;
};
