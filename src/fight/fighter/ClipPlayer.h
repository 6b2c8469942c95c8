#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/Ptr.h"

// How far a robot has come at a moment of a clip, along its facing, from where the clip began.
struct ClipKey {
    float Time = 0, Forward = 0, Up = 0;
    FIELDS(Time, Forward, Up)
};

// One movement of a robot, as content: "06_RobotAssets/Animations/Basic/Common_Stance.json". This is what the rules
// need of it; how it looks is told by the poses of the same name.
struct AnimationClip {
    std::string Name;  // that of its file
    float Length = 1;  // seconds
    bool Loop = false;
    std::vector<ClipKey> Keys;  // by time; the way between two of them is even
    FIELDS_SOME(Length, Loop, Keys)

    float Forward(float time) const;
    float Up(float time) const;
};

enum class WrapMode { Once, Loop };  // a `Once` clip ends and then holds its last pose

// What a clip calls at a moment.
struct ClipEvent {
    float time = 0;
    std::function<void()> call;
};

// A clip as one robot plays it.
struct ClipRecord {
    Ptr<const AnimationClip> clip;
    std::string clipName;
    float speed = 1, baseSpeed = 1;
    WrapMode wrapMode = WrapMode::Once;
    bool applyRootMotion = true;
    float length = 1;
    float secondsPlayed = 0;  // of the pass that runs, or ran last
    int timesPlayed = 0;
    std::vector<ClipEvent> events;  // by time
};

// Plays one robot's clips, one at a time. The fighter moves it on, each fixed step.
class ClipPlayer {
public:
    struct Motion {
        float forward = 0, up = 0;
    };

    void Register(Ptr<const AnimationClip> clip, const std::string& name, float speed, WrapMode wrap, float length,
                  bool applyRootMotion);
    ClipRecord* Find(const std::string& name) const;  // null for a clip that it does not know
    void AddEvent(const std::string& name, float time, std::function<void()> call);

    // The new clip is the current one at once, at its beginning, while what was shown fades out. False when the
    // clip is unknown: then the old one goes on.
    bool Play(const std::string& name, float fadeSeconds, float start = 0, bool isMirrored = false);
    void Stop() { playing_ = false; }
    // Plays on and gives the way that the clip has gone. Events that lie on the way are called.
    Motion Advance(float seconds);

    ClipRecord* Current() const { return current_; }
    bool IsPlaying() const { return playing_; }
    bool IsPlaying(std::string_view name) const { return playing_ && current_ && current_->clipName == name; }
    void SetPosition(float normalizedTime);

    float Speed() const { return speed_; }  // of all clips; 0 freezes
    void SetSpeed(float speed) { speed_ = speed; }
    void RestoreSpeed() { speed_ = 1; }
    void SetDefault(const std::string& name, bool isMirrored);  // loops until another one begins

    // --- for drawing
    unsigned Starts() const { return starts_; }         // of all clips, so far
    float FadeSeconds() const { return fadeSeconds_; }  // from what was shown to the current clip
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
