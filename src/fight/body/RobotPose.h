#pragma once
#include <array>
#include <glm/vec3.hpp>
#include <string>
#include <string_view>
#include <vector>

// A robot's pose, in numbers that fit every build. Hands are placed relative to the shoulders, in arm lengths; feet and
// hips in leg lengths. x points to the robot's right, y up, and z forwards. Turns are in degrees: forwards, to the
// right, and leaning to the left.
struct Pose {
    // Each slot has three numbers. Limbs: how far the left and the right elbow are lifted outwards, and how far the
    // knees are apart, in degrees. Extra: how much of the robot's own stance is visible, from 0 to 1; a number that
    // nothing uses; how far the whole body is turned.
    enum Slot {
        Hips,
        HipTurn,
        Chest,
        Head,
        LeftHand,
        RightHand,
        LeftWrist,
        RightWrist,
        LeftFoot,
        RightFoot,
        LeftToes,
        RightToes,
        Limbs,
        Extra,
        SlotCount
    };

    std::array<float, SlotCount * 3> numbers{};

    glm::vec3 Get(Slot slot) const { return {numbers[slot * 3], numbers[slot * 3 + 1], numbers[slot * 3 + 2]}; }
    void Set(Slot slot, glm::vec3 v) {
        numbers[slot * 3] = v.x, numbers[slot * 3 + 1] = v.y, numbers[slot * 3 + 2] = v.z;
    }

    // Reads the numbers of one slot, for example "hips" and "0,-0.1,0". False if the word or the numbers are wrong.
    bool Read(std::string_view word, std::string_view numbers);
    void Add(const Pose& other, float share);
    static Pose Mix(const Pose& from, const Pose& to, float part);
    Pose Mirrored() const;
};

// A movement, as poses with their times.
struct PoseTrack {
    struct Key {
        float time;
        Pose pose;
        enum Ease { Smooth, Snap, Heavy, Even, Over } ease;
    };
    // How a special move is filmed, from this time until the next shot.
    struct Shot {
        float time = 0;
        enum Who { Both, Own, Other } on = Both;
        // The camera's start and end: degrees around the robots (0: from the side), height, distance.
        glm::vec3 from{0}, to{0};
        // Height of the point in view above the middle of the filmed robots; the lens's angle.
        float look = 0, view = 40;
    };
    float length = 1;
    float stride = 0;  // for a walk: leg lengths per second by which a foot on the floor moves back
    bool loops = false;
    std::vector<Key> keys;
    std::vector<Shot> shots;
    float heldFrom = 0, heldTill = 0;  // in this time, the robot lies in the opponent's hands
    // From `from` until `till`, the robot's left and right hand are on these joints of the opponent.
    struct Grip {
        float from = 0, till = 0;
        std::array<std::string, 2> joints;
        bool isReaching = false;  // the opponent may still get away, so the robot's feet don't follow it
    };
    std::vector<Grip> grips;

    Pose At(float time) const;
    const Grip* GripAt(float time, float& share) const;
    const Shot* ShotAt(float time) const;  // null before the first shot
};

class PoseBook {
public:
    static const PoseBook& Get();
    // The movement for a clip, by its whole name or by a part of it: "Scrapyard_SpecialMove_3_action" finds
    // "SpecialMove_3_action". A robot of a `kind` has movements of its own: "Brute" finds "Brute_LeftPunch_action".
    // Never null: if nothing fits, it is the stance.
    const PoseTrack* Find(std::string_view clip, std::string_view kind = {}) const;
    const Pose* FindPose(std::string_view name) const;
    std::vector<std::string> TrackNames() const;

    explicit PoseBook(std::string_view text);  // a wrong line is logged with its number

private:
    struct Reader;
    void Read(std::string_view file, std::string_view text);

    std::vector<std::pair<std::string, Pose>> poses_;
    std::vector<std::pair<std::string, PoseTrack>> tracks_;
    PoseTrack still_;
};
