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

// What is drawn of a robot at one joint. It disappears together with the joint's object.
class RobotPiece : public engine::Drawable {
public:
    struct Solid {
        Ptr<const engine::Mesh> mesh;
        Ptr<engine::Material> paint;
    };
    std::vector<Solid> solids;
    Color tint, glow = Color::Clear;
    int loose = 0;
    bool isLost = false;  // the piece has come off

    void AddTo(engine::DrawList& list) override;
};

// The drawn body of a robot: joints, and solids on them. The clips of the fighter on the same object move it. In menus
// it plays a clip of its own.
class RobotBody : public Component {
public:
    explicit RobotBody(const std::string& lookName);

    const RobotLook& Look() const;
    SceneObject* Joint(int bone) const { return joints_[bone].Get(); }
    Ptr<engine::Material> Paint(std::string_view name) const;  // this robot's own copy of a paint

    void Play(std::string_view clip);                 // from the start of the clip; only without a fighter
    void Show(std::string_view clip, float seconds);  // stands still at this moment of a clip
    void SetPose(const Pose& pose);
    // Swaps left and right, so that both robots show their front to the camera.
    void SetMirrored(bool mirrored) { mirrored_ = mirrored; }
    bool IsMirrored() const { return mirrored_; }

    // The pose for the hit that decides the fight. Both robots hold it for some real time. Call Hold for the victim
    // first.
    struct LastBlow {
        bool gives = false;
        std::string_view kind{};  // "up" stands for the clips finishup and finishedup
        double since = 0, till = 0;
        Ref<RobotBody> other{};
        float behind = 0;  // see FistAim::StretchOut
    };
    void Hold(const LastBlow& blow);
    bool IsInLastBlow() const;
    // Shows for a moment how the robot will stand so many seconds later in its clip, so that a camera can plan for it.
    // Call it for the victim first. 0 shows the robot as it stands now.
    void ShowAhead(float seconds);
    glm::vec3 Contact() const { return fists_.Contact(); }  // where the robot's last attack has hit

    void Flash(const Color& color, float seconds);  // lights up the whole body, because it was hit
    // The less health the robot has, the more damage is visible: its paint wears off, its lamps flicker, and loose
    // parts come off.
    void SetHealth(float share);
    void SetSide(const Color& color);  // the colour around the robot, and on the floor below it
    void LoseParts(int count, glm::vec3 push);
    void Restore();               // repairs all damage
    void StandHurt(float share);  // shows the damage from a fight: parts that have come off are missing

    void LateUpdate() override;

private:
    void Build();
    void Created() override;
    void AddOrbs();
    void AddLowerArms();
    void Follow(MoveSetScriptZELT& moves);
    bool MustFaceCamera(std::string_view clip) const;
    Pose PoseAt(std::string_view clip, float seconds, float length = 0) const;
    void MeetOther(Pose& shown, AnimationController& fighter, const std::string& name, const ClipRecord& clip);
    void Strike(Pose& pose, AnimationController& fighter, const ClipRecord& clip);
    void KeepFistOnOpponent();
    void Meet(const AnimationController& fighter);
    float LandsIn(const AnimationController& fighter, const ClipRecord& clip) const;
    void ShowLastBlow();
    Pose InLastBlow(double now);
    void LookDownAtOpponent(Pose& pose);
    void MoveAboutInGuard(Pose& pose, std::string_view clip);
    void Blend(Pose& pose, const ClipPlayer& clips);
    float SecondsShown(const ClipPlayer& clips);
    float Returns(AnimationController& fighter, const ClipRecord& clip) const;
    float PoseTime(const ClipPlayer& clips, const std::string& name);
    void ShowLamps();
    void ShowWear();
    int LostAt(float health) const;  // how many loose parts have come off at this health
    std::vector<RobotPiece*> TakeOff(int count);

    Ptr<const RobotLook> look_;
    std::vector<Ref<SceneObject>> joints_;  // also of the orbs, if the robot has any
    std::map<std::string, Ptr<engine::Material>, std::less<>> paints_;
    std::vector<Ref<RobotPiece>> pieces_;
    std::string clip_ = "Stance";
    double clipStart_ = 0, flashEnd_ = 0;
    bool hasHealthBeenSet_ = false;  // the robot's health in a fight has been set once
    float stillAt_ = -1, wornAt_ = 1, flashLength_ = 1, health_ = 1;
    Color flash_ = Color::Clear;
    Pose shown_, fadingDifference_;  // the current pose, and its difference from the new clip when that began
    Pose completePose_;              // the current pose with breathing, steps and fists
    Pose poseBeforeAiming_;
    Pose poseBeforeHoldingBack_;
    LastBlow lastBlow_;
    double fadeStart_ = 0;
    // Whether the current clip is a guard, whether the guard is raised slowly, and whether the clip replaces the last
    // one at once.
    bool isGuarding_ = false, isRising_ = false, isSudden_ = false;
    float idleShare_ = 1;     // how much of the robot's idle movement is visible
    float armsAside_ = 0;     // how far the robot's arms are thrown aside, because it can't act yet after its attack
    float loweredGuard_ = 0;  // how far the robot has lowered its guard, because the opponent lies on the floor
    float waitedFor_ = 0;     // seconds for which the robot has stood in its guard with nothing to do
    unsigned starts_ = 0;     // `ClipPlayer::Starts()` when the current clip began
    int startRound_ = 0;      // how often the clip had been played when the robot began it
    float secondsShown_ = 0;  // moment of the clip that is shown; an attack may wait with its fist drawn back
    FootPlant feet_;
    TrunkRoom room_;
    FistAim fists_;
    bool mirrored_ = false, isStill_ = false;  // isStill_: the robot's own attack has just hit
    bool isAboutToHit_ = false;                // the robot's attack or grip takes effect in the next step
};
