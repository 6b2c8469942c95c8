#pragma once
#include <atomic>
#include <cstdint>
#include <string>

#include "engine/base/Random.h"
#include "localservice/LocalService.h"

// A simulated new player, who plays the game, including the lessons. `fights` says after how many fights the beginner
// stops; 0: after an evening, or after too many defeats in a row.
class Beginner {
public:
    Beginner(unsigned seed, int fights, std::string results);
    ~Beginner();
    bool Live();  // false if the game doesn't start
    static void PrintMostLost(const std::string& results);

private:
    static constexpr int Evening = 12;  // fights in one evening
    unsigned seed_;
    std::atomic<std::int64_t> now_;
    LocalService service_;
    engine::Random chance_;
    int most_;
    bool isPatient_;
    std::string results_;
};
