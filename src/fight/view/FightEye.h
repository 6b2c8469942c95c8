#pragma once
#include <cstdint>
#include <glm/vec3.hpp>
#include <initializer_list>
#include <memory>
#include <string_view>

#include "engine/scene/Component.h"
#include "fight/body/RobotPose.h"
#include "fight/camera/BodiesSeen.h"
#include "fight/camera/FinisherLens.h"
#include "fight/view/FightLens.h"

class AnimationController;
class ArenaSpecialCamera;
class RobotBody;
class GameCamera;
class SpecialCamera;

// The camera that draws a fight.
class FightEye : public Component {
public:
    static FightEye* Current();

    void Shake(float strength);
    void Punch(float degrees);  // zooms in for a moment
    // Shows the hit that decides the fight, for some seconds of real time.
    void ShowLastBlow(RobotBody& winner, RobotBody& beaten, std::string_view kind, float seconds);
    bool ShowsLastBlow() const;
    // A position where text of this size hides little of the robots, in units of the screen. z is the factor on the
    // text's size there.
    glm::vec3 RoomFor(glm::vec2 size);
    // Where the robots are in the present picture, or null if there are none.
    const BodiesSeen* RobotsInPicture();
    void Distort(float amount, float seconds);
    void SetMoment(bool isOn, bool isGray);  // turns the colours for a special move on or off
    // Shows the robots on the right, because the rings of a ring fight are on the left.
    void LeaveRoomForRings(bool areShown) { showsRings_ = areShown; }
    // Shows the robots higher, because the page between two rounds is below them.
    void LeaveRoomBelow(bool isPageShown) { showsPage_ = isPageShown; }
    // Shows the winner on the left. Null: both robots again.
    void MakeRoomBeside(SceneObject* winner) { portrait_ = {.robot = winner}; }
    void LayBeside(AnimationController& beaten);
    void ShowBeaten(SceneObject* robot) { portrait_ = {.robot = robot, .isWinner = false}; }
    void Created() override;
    void LateUpdate() override;

private:
    void Follow(GameCamera& camera);
    void LookAtBlow();
    bool Stage(SpecialCamera& camera);  // false if the camera has no path for this moment, or a robot is missing
    bool StageWinner(SpecialCamera& camera, const AnimationController& winner);
    bool ShowFallen(const GameCamera& game);
    void Frame(const RobotBody& winner, const RobotBody* beaten, float edge);
    void SetFinish(bool isSpecial);
    void DrainColours(bool isGray);
    void UpdateLens();
    float FocusOn(const GameCamera& game) const;
    void FlyThroughArena(const ArenaSpecialCamera& flight);
    bool StageShot(SpecialCamera& camera, const GameCamera& game);
    bool StageFinisher(SpecialCamera& camera, const AnimationController& own, const PoseTrack::Shot& shot);
    void StepBack(std::initializer_list<const AnimationController*> robots, float view, bool isCut,
                  bool isForHeads = false, bool isHold = false);
    void FrameClimb(const GameCamera& game, float around, float view, bool isCut);
    void StayBetweenRopes(glm::vec3 aim);
    void StepAside(glm::vec3 aim, float view, bool isCut);
    void Portray(const SceneObject& robot);

    float shake_ = 0, punch_ = 0;
    // `distortionFade_`: how much of the distortion is lost in a second.
    float distortion_ = 0, distortionFade_ = 1, blur_ = 0;
    bool isMoment_ = false, isGray_ = false;
    std::optional<float> colours_;  // the scene's own saturation, while a special move is shown in grey
    FightLens lens_;

    BodiesSeen::Lens blow_;  // shows the hit that decides the fight; `eye` is relative to the beaten robot
    Ref<SceneObject> beaten_;
    double blowTill_ = 0;

    std::unique_ptr<BodiesSeen> seen_;  // the robots in `seenRobots_`, as they were in the frame `seenAt_`
    std::pair<Ref<const RobotBody>, Ref<const RobotBody>> seenRobots_;
    std::uint64_t seenAt_ = 0;
    std::unique_ptr<BodiesSeen> frame_;  // where the robots in `framed_` are in the picture
    std::pair<Ref<const RobotBody>, Ref<const RobotBody>> framed_;
    float framedFor_ = 0, framedFrom_ = 0;  // seconds; the camera's height, as a share of its distance

    const SpecialCamera* filming_ = nullptr;
    int filmedState_ = 0;
    float filmedFor_ = 0;  // seconds of the camera's path that are over
    float looksAt_ = 1;    // height of the point that the camera looks at
    float movedBack_ = 0;
    bool showsRings_ = false, showsPage_ = false;
    float aside_ = 0;               // how far the robots are to the right of the middle, as a share of half the picture
    glm::vec3 climbFrom_{0, 0, 0};  // the camera's place beside the ladder, along its own axes
    float shotAt_ = -1;             // seconds from the start of the clip to the current shot
    float turnedAway_ = 0;          // degrees that the camera has turned away from the position in the clip
    glm::vec3 aim_{0, 0, 0};
    FinisherLens finisher_;

    struct Portrait {
        Ref<SceneObject> robot{};
        bool isWinner = true;
        float done = 0;       // how far the camera has moved to its place before the robot, from 0 to 1
        float above = 0.85f;  // height of the camera, as a factor of the height that it looks at
        glm::vec2 size{0, 0};
        float age = 0;  // seconds; at first, the camera zooms in on a beaten robot
    };
    Portrait portrait_;
};
