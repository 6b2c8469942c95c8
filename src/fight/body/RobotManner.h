#pragma once
#include <glm/vec2.hpp>
#include <string_view>

#include "fight/body/RobotPose.h"

// How a robot moves, in ten numbers: 0 is the middle of each, 1 is much, -1 the opposite. By them the movements that
// all share become its own. It only looks: when a blow lands is for the rules.
struct RobotManner {
    float low = 0;     // knees bent; below 0 it stands tall, on its toes
    float wide = 0;    // feet apart
    float lean = 0;    // bent forwards, or back
    float side = 0;    // turned away, one shoulder first; below 0 square
    float hands = 0;   // up before the face, or down at the hips
    float open = 0;    // arms away from the body
    float bounce = 0;  // up and down, on the spot and in its walk; above 0.6 it hops
    float sway = 0;    // from foot to foot
    float weight = 0;  // draws back far and falls into its blows; below 0 they come from the arm alone
    float loose = 0;   // head and hands come late and swing on; below 0 all of it stops dead, as a machine

    float* Find(std::string_view word);  // null when it is none of them

    Pose Stance() const;  // what it adds to the guard
    // Of a blow: draws back before it lands, and goes on after it. `time` is that of the track.
    void Strike(Pose& pose, const PoseTrack& track, float time) const;
    // How far each hand, left and right, has left its own guard for a blow: 0 to 1.
    static glm::vec2 Striking(const PoseTrack& track, float time);
    void Walk(Pose& pose) const;
    void Reel(Pose& pose) const;               // from a hit: light and loose ones are shaken most
    void Idle(Pose& pose, double beat) const;  // `beat` counts its own rhythm
    float Pace(const PoseTrack& track, float time) const;
};
