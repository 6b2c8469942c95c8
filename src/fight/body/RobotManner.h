#pragma once
#include <glm/vec2.hpp>
#include <string_view>

#include "fight/body/RobotPose.h"

// How a robot moves, as ten numbers: 0 is average, 1 is much, and -1 the opposite.
struct RobotManner {
    float low = 0;     // knees bent; below 0 it stands tall, on its toes
    float wide = 0;    // feet apart
    float lean = 0;    // bent forwards, or back
    float side = 0;    // turned sideways, with one shoulder in front; below 0: straight
    float hands = 0;   // up before the face, or down at the hips
    float open = 0;    // arms away from the body
    float bounce = 0;  // up and down, on the spot and when walking; above 0.6 the robot hops
    float sway = 0;    // from foot to foot
    float weight = 0;  // the robot swings far back, and falls into its attacks; below 0: only the arm moves
    float loose = 0;   // head and hands come late and swing on; below 0: everything stops abruptly, as in a machine

    float* Find(std::string_view word);  // null for an unknown word

    Pose Stance() const;
    void Strike(Pose& pose, const PoseTrack& track, float time) const;
    // How far the left and the right hand have left the guard for an attack, from 0 to 1.
    static glm::vec2 Striking(const PoseTrack& track, float time);
    void Walk(Pose& pose) const;
    void Reel(Pose& pose) const;               // after a hit; light and loose robots are shaken most
    void Idle(Pose& pose, double beat) const;  // `beat`: time in the robot's own rhythm
    float Pace(const PoseTrack& track, float time) const;
};
