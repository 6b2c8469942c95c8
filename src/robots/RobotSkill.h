#pragma once
#include <algorithm>
#include <cmath>

struct RobotSkill {
    int applied = 0, most = 0;      // numbers of chips
    float least = 1, greatest = 1;  // effect without chips, and with all of them

    bool IsFull() const { return applied >= most; }
    float Factor(int more = 0) const {  // 1.1 stands for 10 % more
        float part = most > 0 ? float(applied + more) / float(most) : 0;
        return std::lerp(least, greatest, std::clamp(part, 0.0f, 1.0f));
    }
    float Bonus(int more = 0) const { return Factor(more) - 1; }  // 0.1 stands for 10 % more
};
