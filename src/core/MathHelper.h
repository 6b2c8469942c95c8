#pragma once

// Between two numbers or points. Nothing here is cut to the range unless it says so.
struct MathHelper {
    template <class T>
    static T Clamp(const T& value, const T& min, const T& max) {
        return value < min ? min : max < value ? max : value;
    }
    // Once around: 370 of 0 to 360 is 10.
    static float Repeat(float value, float min, float max) {
        return value < min ? max - (min - value) : value > max ? value - max + min : value;
    }
};
