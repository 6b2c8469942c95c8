#pragma once
#include <atomic>
#include <cstdint>
#include <string>

#include "engine/base/Random.h"
#include "localservice/LocalService.h"

// Somebody who opens the game for the first time, plays it with the keys, lessons and all, and stops for good when he
// has lost too often in a row, finds no way on, or the evening is over. With a number of fights he plays on until then.
// How each fight of the first season ended stands in a file, which all of them share.
class Beginner {
public:
    Beginner(unsigned seed, int fights, std::string results);
    ~Beginner();
    bool Live();  // false when the game doesn't start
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
