#pragma once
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

// The camera that draws a fight. FightLens tells it where it sees both robots best. It shakes with heavy hits, and has
// its own positions for intros, special moves and victories.
class FightEye : public Component {
public:
    static FightEye* Current();

    void Shake(float strength);  // in metres; fades quickly
    void Punch(float degrees);   // zooms in for a moment
    // Shows the hit that decides the fight from the best position, for some seconds of real time.
    void ShowLastBlow(RobotBody& winner, RobotBody& beaten, std::string_view kind, float seconds);
    bool ShowsLastBlow() const;
    // A place where text of this size hides no robot, in units of the screen, and the factor on its size there.
    glm::vec3 RoomFor(glm::vec2 size);
    void Distort(float amount, float seconds);  // splits the colours of the picture for a moment
    void SetMoment(bool isOn, bool isGray);     // turns the colours for a special move on or off
    // Shows one robot alone: the winner on the left, beside the rewards, or a beaten robot below the text. Null: both
    // again.
    void MakeRoomBeside(SceneObject* winner) { portrait_ = {.robot = winner}; }
    void LayBeside(AnimationController& beaten);  // shows a beaten robot beside the winner
    void ShowBeaten(SceneObject* robot) { portrait_ = {.robot = robot, .isWinner = false}; }
    void Created() override;
    void LateUpdate() override;

private:
    void Follow(GameCamera& camera);
    void LookAtBlow();
    bool Stage(SpecialCamera& camera);  // false if the scene has no path for the camera, or its robots aren't there
    bool StageWinner(SpecialCamera& camera, const AnimationController& winner);
    bool ShowFallen(const GameCamera& game);
    void Frame(const RobotBody& winner, const RobotBody* beaten, float edge);
    void SetFinish(bool isSpecial);  // chooses the picture's colours
    void DrainColours(bool isGray);
    void UpdateLens();
    float FocusOn(const GameCamera& game) const;  // metres to the robots in the picture
    void FlyThroughArena(const ArenaSpecialCamera& flight);
    // Follows the camera positions in the special move's clip.
    bool StageShot(SpecialCamera& camera, const GameCamera& game);
    bool StageFinisher(SpecialCamera& camera, const AnimationController& own, const PoseTrack::Shot& shot);
    void StepBack(std::initializer_list<const AnimationController*> robots, float view, bool isCut,
                  bool isForHeads = false, bool isHold = false);
    void StayBetweenRopes(glm::vec3 aim);
    void Portray(const SceneObject& robot);

    float shake_ = 0, punch_ = 0;
    float distortion_ = 0, distortionFade_ = 1, blur_ = 0;  // distortionFade_: how much is lost in a second
    bool isMoment_ = false, isGray_ = false;
    std::optional<float> colours_;  // the scene's own colours, while a special move is shown without them
    FightLens lens_;

    // --- the last hit
    BodiesSeen::Lens blow_;  // relative to the victim
    Ref<SceneObject> beaten_;
    double blowTill_ = 0;

    // --- the winner and the beaten robot
    std::unique_ptr<BodiesSeen> frame_;  // of the robots in framed_
    std::pair<Ref<const RobotBody>, Ref<const RobotBody>> framed_;
    float framedFor_ = 0, framedFrom_ = 0;  // seconds; the camera's height, as a share of its distance

    // --- a scene, such as a special move
    const SpecialCamera* filming_ = nullptr;
    int filmedState_ = 0;
    float filmedFor_ = 0;   // seconds since the path began
    float looksAt_ = 1;     // height of the point that the camera looks at
    float movedBack_ = 0;   // metres that the camera has moved back
    float shotAt_ = -1;     // when the current shot began in its clip
    float turnedAway_ = 0;  // degrees that the camera has turned away from the position in the clip
    glm::vec3 aim_{0, 0, 0};
    FinisherLens finisher_;

    // --- one robot alone
    struct Portrait {
        Ref<SceneObject> robot{};
        bool isWinner = true;
        float done = 0;        // share of the camera's way to the robot
        float above = 0.85f;   // height of the camera, as a factor of the height that it looks at
        glm::vec2 size{0, 0};  // of the robot
        float age = 0;         // seconds; the camera comes closer to a beaten robot at first
    };
    Portrait portrait_;
};
