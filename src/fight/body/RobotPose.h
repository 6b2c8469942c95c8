#pragma once
#include <array>
#include <glm/vec3.hpp>
#include <string>
#include <string_view>
#include <vector>

// How a robot stands at one moment, in words that fit every build: hands are placed from the shoulders in arm's
// lengths, feet and hips in leg's lengths. x points to the robot's right, y up, z where it faces. Turns are degrees:
// forwards, to the right, and leaning to the left.
struct Pose {
    // Each word takes three numbers from here on.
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

    // Limbs: how far the left and the right elbow are lifted outwards, in degrees; then how far the knees open.
    // Extra: how much of the robot's own temper shows, 0 to 1; how far the fingers open; the whole body's turn.
    bool Read(std::string_view word, std::string_view numbers);  // "hips", "0,-0.1,0"; false when it is no such word
    void Add(const Pose& other, float share);
    static Pose Mix(const Pose& from, const Pose& to, float part);
    Pose Mirrored() const;
};

// A movement as poses in time. The times are those of its own length; a clip of another length stretches it.
struct PoseTrack {
    struct Key {
        float time;
        Pose pose;
        enum Ease { Smooth, Snap, Heavy, Even, Over } ease;  // how the robot comes to it
    };
    // How a special move is filmed from that time on, until the next one: around whom, and along which way.
    struct Shot {
        float time = 0;
        enum Who { Both, Own, Other } on = Both;
        glm::vec3 from{0}, to{0};   // degrees from the side of the fight, height, distance
        float look = 0, view = 40;  // metres above the middle of whom it is about; degrees
    };
    float length = 1;
    float stride = 0;  // of a walk: leg's lengths a second that a standing foot goes back
    bool loops = false;
    std::vector<Key> keys;
    std::vector<Shot> shots;
    float heldFrom = 0, heldTill = 0;  // meanwhile it lies in the other one's hands
    // Meanwhile its hands lie on these joints of the other one: the left, the right.
    struct Grip {
        float from = 0, till = 0;
        std::array<std::string, 2> joints;
        bool isReaching = false;  // for somebody who may get away: its feet don't follow him
    };
    std::vector<Grip> grips;

    Pose At(float time) const;
    const Grip* GripAt(float time, float& share) const;  // null where the hands are free
    const Shot* ShotAt(float time) const;                // null where the fight's own path will do
};

// All movements, from content/robots/poses.txt.
class PoseBook {
public:
    static const PoseBook& Get();
    // The track of a clip, by its whole name, or by what it does: "Scrapyard_SpecialMove_3_action" finds
    // "SpecialMove_3_action". Never null: at last it is the stance.
    // A robot of some kind has movements of its own where there are any: "Brute" finds "Brute_LeftPunch_action".
    const PoseTrack* Find(std::string_view clip, std::string_view kind = {}) const;
    const Pose* FindPose(std::string_view name) const;
    std::vector<std::string> TrackNames() const;

    explicit PoseBook(std::string_view text);  // a broken line is logged with its number

private:
    struct Reader;
    void Read(std::string_view file, std::string_view text);

    std::vector<std::pair<std::string, Pose>> poses_;
    std::vector<std::pair<std::string, PoseTrack>> tracks_;
    PoseTrack still_;
};
