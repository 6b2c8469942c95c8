#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/render/Drawable.h"
#include "fight/body/FistAim.h"
#include "fight/body/RobotPiece.h"
#include "fight/body/RobotPose.h"
#include "fight/body/RobotSkeleton.h"

class ClipPlayer;
struct ClipRecord;
class MoveSetScriptZELT;
class RobotLook;

// The drawn body of a robot. The clips of the fighter on the same object move it; in menus it plays a clip of its own.
class RobotBody : public Component {
public:
    explicit RobotBody(const std::string& lookName);

    const RobotLook& Look() const;
    SceneObject* Joint(int bone) const { return joints_[bone].Get(); }

    void Play(std::string_view clip);  // for the menus; in a fight, the fighter's clips are shown instead
    void Show(std::string_view clip, float seconds);  // stands still at this moment of the clip
    void SetPose(const Pose& pose);
    // Swaps left and right, so that both robots show their front to the camera.
    void SetMirrored(bool mirrored) { mirrored_ = mirrored; }
    bool IsMirrored() const { return mirrored_; }

    // The pose for the hit that decides the fight. Call Hold for the victim first.
    struct LastBlow {
        bool gives = false;
        std::string_view kind{};  // "up" stands for the clips finishup and finishedup
        double since = 0, till = 0;
        Ref<RobotBody> other{};
        float behind = 0;
    };
    void Hold(const LastBlow& blow);
    bool IsInLastBlow() const;
    bool IsInHold() const;  // of a ring fight, on either side
    // Shows how the robot will stand so many seconds later in its clip. 0 shows the robot as it stands now.
    void ShowAhead(float seconds);
    glm::vec3 Contact() const { return fists_.Contact(); }

    void Flash(const Color& color, float seconds);
    void SetHealth(float share);
    void SetSide(const Color& color);  // the colour around the robot, and on the floor below it
    void LoseParts(int count, glm::vec3 push);
    void Restore();
    void StandHurt(float share);  // shows the damage from earlier fights: parts that have come off are missing

    void LateUpdate() override;

private:
    void Build();
    void Created() override;
    void AddOrbs();
    void AddLowerArms();
    void Follow(MoveSetScriptZELT& moves);
    bool MustFaceCamera(std::string_view clip) const;
    glm::vec2 Striking(const AnimationController& fighter, std::string_view clip, float seconds) const;
    Pose PoseAt(std::string_view clip, float seconds, float length = 0) const;
    void MeetOther(Pose& shown, AnimationController& fighter, const std::string& name, const ClipRecord& clip);
    void Strike(Pose& pose, AnimationController& fighter, const ClipRecord& clip);
    void KeepFistOnOpponent();
    void Meet(const AnimationController& fighter);
    float LandsIn(const AnimationController& fighter, const ClipRecord& clip) const;
    void ShowLastBlow();
    Pose InLastBlow(double now);
    void FindCamera();
    void LookDownAtOpponent(Pose& pose);
    void MoveAboutInGuard(Pose& pose, std::string_view clip);
    void Blend(Pose& pose, const ClipPlayer& clips);
    float SecondsShown(const ClipPlayer& clips);
    float Returns(AnimationController& fighter, const ClipRecord& clip) const;
    float PoseTime(const ClipPlayer& clips, const std::string& name);
    void ShowLamps();
    void ShowWear();
    int LostAt(float health) const;
    std::vector<RobotPiece*> TakeOff(int count);

    Ptr<const RobotLook> look_;
    std::vector<Ref<SceneObject>> joints_;
    std::map<std::string, Ptr<engine::Material>, std::less<>> paints_;
    std::vector<Ref<RobotPiece>> pieces_;
    std::string clip_ = "Stance";
    double clipStart_ = 0, flashEnd_ = 0;
    bool hasHealthBeenSet_ = false;
    float stillAt_ = -1, wornAt_ = 1, flashLength_ = 1, health_ = 1;
    Color flash_ = Color::Clear;
    Pose shown_, fadingDifference_;
    Pose completePose_;
    Pose poseBeforeAiming_;
    Pose poseBeforeHoldingBack_;
    LastBlow lastBlow_;
    double fadeStart_ = 0;
    // Whether the current clip is a guard; whether the guard is raised slowly; whether the clip replaces the previous
    // one within 0.04 seconds.
    bool isGuarding_ = false, isRising_ = false, isSudden_ = false;
    float idleShare_ = 1;     // how much of the robot's idle movement is visible
    float armsAside_ = 0;     // how far the arms are thrown aside, because the robot can't act yet after its attack
    float loweredGuard_ = 0;  // how far the guard is lowered, because the opponent lies on the floor
    float waitedFor_ = 0;
    unsigned starts_ = 0;
    int startRound_ = 0;
    float secondsShown_ = 0;       // moment of the clip that is shown; an attack may wait with its fist drawn back
    glm::vec3 toCamera_{1, 0, 0};  // direction from the head to the camera, as if the robot weren't mirrored
    FootPlant feet_;
    TrunkRoom room_;
    FistAim fists_;
    // isStill_: both robots have stopped for a moment, and this one wasn't hit.
    bool mirrored_ = false, isStill_ = false;
    bool isAboutToHit_ = false;
};
