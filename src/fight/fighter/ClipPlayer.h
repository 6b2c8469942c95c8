#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/Ptr.h"

// How far a clip has moved the robot since it began.
struct ClipKey {
    float Time = 0, Forward = 0, Up = 0;
    FIELDS(Time, Forward, Up)
};

// One movement of a robot, from a file such as "06_RobotAssets/Animations/Basic/Common_Stance.json".
struct AnimationClip {
    std::string Name;
    float Length = 1;  // seconds
    bool Loop = false;
    std::vector<ClipKey> Keys;  // sorted by time, interpolated linearly
    FIELDS_SOME(Length, Loop, Keys)

    float Forward(float time) const;
    float Up(float time) const;
};

enum class WrapMode { Once, Loop };

struct ClipEvent {
    float time = 0;
    std::function<void()> call;
};

struct ClipRecord {
    Ptr<const AnimationClip> clip;
    std::string clipName;
    float speed = 1, baseSpeed = 1;
    WrapMode wrapMode = WrapMode::Once;
    bool applyRootMotion = true;
    float length = 1;
    float secondsPlayed = 0;  // since the clip began, or in a loop its current repetition
    int timesPlayed = 0;
    std::vector<ClipEvent> events;  // sorted by time
};

class ClipPlayer {
public:
    struct Motion {
        float forward = 0, up = 0;
    };

    void Register(Ptr<const AnimationClip> clip, const std::string& name, float speed, WrapMode wrap, float length,
                  bool applyRootMotion);
    ClipRecord* Find(const std::string& name) const;  // null for an unknown clip
    void AddEvent(const std::string& name, float time, std::function<void()> call);

    // The robot's last pose fades into the clip. Returns false if the clip is unknown; then the old one goes on.
    bool Play(const std::string& name, float fadeSeconds, float start = 0, bool isMirrored = false);
    void Stop() { playing_ = false; }
    // Calls the events that are due. Returns how far the clip has moved the robot.
    Motion Advance(float seconds);

    ClipRecord* Current() const { return current_; }
    bool IsPlaying() const { return playing_; }
    bool IsPlaying(std::string_view name) const { return playing_ && current_ && current_->clipName == name; }

    float Speed() const { return speed_; }  // speed of all clips; 0 freezes them
    void SetSpeed(float speed) { speed_ = speed; }
    void RestoreSpeed() { speed_ = 1; }
    // Plays the clip in a loop if the robot hasn't played any yet.
    void SetDefault(const std::string& name, bool isMirrored);

    unsigned Starts() const { return starts_; }
    float FadeSeconds() const { return fadeSeconds_; }
    bool IsMirrored() const { return mirrored_; }

private:
    static Motion Way(const ClipRecord& clip, float from, float to);
    static void CallEvents(ClipRecord& clip, float from, float to, bool withFirst);

    std::unordered_map<std::string, std::unique_ptr<ClipRecord>> clips_;
    ClipRecord* current_ = nullptr;
    unsigned starts_ = 0;
    float fadeSeconds_ = 0, speed_ = 1;
    bool playing_ = false, mirrored_ = false, isFresh_ = true;
};
