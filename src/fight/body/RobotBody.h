#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/render/Drawable.h"
#include "fight/body/FistAim.h"
#include "fight/body/RobotPose.h"
#include "fight/body/RobotSkeleton.h"

class ClipPlayer;
struct ClipRecord;
class MoveSetScriptZELT;
class RobotLook;

// What a robot shows at one joint. It hides with the joint's object.
class RobotPiece : public engine::Drawable {
public:
    struct Solid {
        Ptr<const engine::Mesh> mesh;
        Ptr<engine::Material> paint;
    };
    std::vector<Solid> solids;
    Color tint, glow = Color::Clear;
    int loose = 0;
    bool isLost = false;  // it has come off

    void AddTo(engine::DrawList& list) override;
};

// A robot's drawn body: joints below its object, solids on them, moved by the clips of the fighter beside it or, in a
// menu, by the clip that it is told to play.
class RobotBody : public Component {
public:
    explicit RobotBody(const std::string& lookName);

    const RobotLook& Look() const;
    SceneObject* Joint(int bone) const { return joints_[bone].Get(); }
    Ptr<engine::Material> Paint(std::string_view name) const;  // this robot's own copy

    void Play(std::string_view clip);                 // without a fighter: from its start
    void Show(std::string_view clip, float seconds);  // stands still in it
    void SetPose(const Pose& pose);
    // Left and right changed, so that both fighters show their front to the camera.
    void SetMirrored(bool mirrored) { mirrored_ = mirrored; }
    bool IsMirrored() const { return mirrored_; }

    // The blow that decides the fight, at its full stretch: both stand still in it, in real time. First who takes it.
    struct LastBlow {
        bool gives = false;
        std::string_view kind{};  // "up": the clips finishup and finishedup
        double since = 0, till = 0;
        Ref<RobotBody> other{};
        float behind = 0;  // see FistAim::StretchOut
    };
    void Hold(const LastBlow& blow);
    bool IsInLastBlow() const;
    glm::vec3 Contact() const { return fists_.Contact(); }  // where its last blow has landed

    void Flash(const Color& color, float seconds);  // of its whole body: it was hit
    // Paint wears off and soot settles; lamps flicker when little is left, smoke rises, and loose parts come off.
    void SetHealth(float share);
    void SetSide(const Color& color);  // around its outline and on the floor below it
    void LoseParts(int count, glm::vec3 push);
    void Restore();               // every part in its place
    void StandHurt(float share);  // as it has come from a fight: what had come off isn't there

    void LateUpdate() override;

private:
    void Build();
    void Created() override;
    void AddOrbs();
    void AddLowerArms();
    void Follow(MoveSetScriptZELT& moves);
    bool FacesOut(std::string_view clip) const;
    Pose Moment(std::string_view clip, float seconds, float length = 0) const;
    void MeetOther(Pose& shown, AnimationController& fighter, const std::string& name, const ClipRecord& clip);
    void Strike(Pose& pose, AnimationController& fighter, const ClipRecord& clip);
    void Meet(const AnimationController& fighter);
    float LandsIn(const AnimationController& fighter, const ClipRecord& clip) const;
    void ShowLastBlow();
    Pose InLastBlow(double now);
    void StandOver(Pose& pose);
    void PassTime(Pose& pose, std::string_view clip);
    void Blend(Pose& pose, const ClipPlayer& clips);
    float SecondsShown(const ClipPlayer& clips);
    float Returns(AnimationController& fighter, const ClipRecord& clip) const;
    float PoseTime(const ClipPlayer& clips, const std::string& name);
    void ShowLamps();
    void ShowWear();
    int LostAt(float health) const;  // so many loose parts have come off by then
    std::vector<RobotPiece*> TakeOff(int count);

    Ptr<const RobotLook> look_;
    std::vector<Ref<SceneObject>> joints_;  // and the orbs, if it has any
    std::map<std::string, Ptr<engine::Material>, std::less<>> paints_;
    std::vector<Ref<RobotPiece>> pieces_;
    std::string clip_ = "Stance";
    double clipStart_ = 0, flashEnd_ = 0;
    bool hasCome_ = false;  // into a fight
    float still_ = -1, wornAt_ = 1, flashLength_ = 1, health_ = 1;
    Color flash_ = Color::Clear;
    Pose shown_, rest_;  // what is shown, and how far it was from the clip that took over
    Pose whole_;         // with its rhythm, steps and fists
    Pose striking_;      // before the fist has been aimed
    Pose touching_;      // before it has been held back
    LastBlow last_;
    double fadeStart_ = 0;
    // Whether the latest clip is a guard's, whether that comes up slowly, and whether the clip takes over in a moment.
    bool isGuarding_ = false, isRising_ = false, isSudden_ = false;
    float atRest_ = 1;        // how much of its own rhythm shows
    float open_ = 0;          // how far its arms have been thrown aside
    float over_ = 0;          // how far it has left its guard, for the other one lies there
    float waits_ = 0;         // seconds in its guard, with nothing to do
    unsigned starts_ = 0;     // of clips, that it has followed
    int startRound_ = 0;      // of the clip, when it began
    float secondsShown_ = 0;  // of the clip: a blow waits drawn back
    FootPlant feet_;
    TrunkRoom room_;
    FistAim fists_;
    bool mirrored_ = false, isStill_ = false;  // still: in a blow of its own that has landed
    bool isMeeting_ = false;                   // the next step's blow or grip
};
