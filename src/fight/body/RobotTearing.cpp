#include "fight/body/RobotTearing.h"

#include <vector>

#include "fight/FightTypes.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotDebris.h"
#include "fight/body/RobotLook.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/RobotConfig.h"
#include "fight/vfx/ZELTVFXManager.h"
#include "ui/events/FightSoundEvents.h"

namespace {

class Trophy : public Component {
public:
    void Update() override {
        const auto* winner = Object().GetInParents<AnimationController>();
        if (!winner->IsInRipOffAction() && !States::IsVictory(winner->GetState())) Destroy(&Object());
    }
};

std::vector<RobotPiece*> PiecesOf(SceneObject& torn) {
    std::vector<RobotPiece*> pieces = torn.GetAllInChildren<RobotPiece>();
    std::erase_if(pieces, [](RobotPiece* piece) { return piece->isLost; });
    return pieces;
}

void Spark(SceneObject& torn, const AnimationController& robot) {
    if (auto* effects = ZELTVFXManager::Instance())
        effects->PlayVFX(eVfxNames::ripoff_short_circuit, &torn, torn.transform.Position(),
                         robot.transform().Rotation(), true);
}

// Puts a torn part into the winner's hand. Returns false if that isn't possible, for example because the winner already
// holds another part.
bool Hold(AnimationController& winner, SceneObject& torn) {
    auto* body = winner.Get<RobotBody>();
    if (!body || !winner.IsInRipOffAction() || FindFirst<Trophy>()) return false;
    SceneObject* held = SceneObject::New("Trophy");
    held->transform.SetPosition(torn.transform.Position());
    held->transform.SetRotation(torn.transform.Rotation());
    for (RobotPiece* piece : PiecesOf(torn)) {
        SceneObject* part = SceneObject::New("Part", held);
        part->transform.SetPosition(piece->transform().Position());
        part->transform.SetRotation(piece->transform().Rotation());
        part->Add<RobotPiece>()->solids = piece->solids;
    }
    held->SetParent(body->Joint(body->IsMirrored() ? RobotSkeleton::LHand : RobotSkeleton::RHand));
    held->transform.SetLocalPosition({0, -body->Look().height * 0.05f, 0});
    held->transform.SetLocalAngles({180, 0, 0});
    held->Add<Trophy>();
    Spark(*held, winner);
    return true;
}

}  // namespace

void RobotTearing::TearOff(AnimationController& robot, eRipOff part) {
    const RobotConfig* config = robot.robotConfiguration;
    if (!config) return;
    const Ref<SceneObject>* parts[] = {&config->Neck, &config->L_Arm, &config->R_Arm, &config->L_Leg, &config->R_Leg};
    SceneObject* torn = parts[int(part)]->Get();
    if (!torn || !torn->IsActive()) return;
    if (auto* effects = ZELTVFXManager::Instance())
        effects->PlayVFX(eVfxNames::ripoff_short_circuit, torn->Parent(), torn->transform.Position(),
                         robot.transform().Rotation(), true);
    for (const char* key : {"RipOff_Short_Circuit", "RipOff_Tear"})
        FightSoundEvents::OnPlaySoundAt(robot.playerNum, key, robot.transform().Position());
    // Metres per second at which the torn part flies backwards, by eRipOff.
    constexpr float strengths[] = {2.5f, 3.5f, 3.5f, 5, 5};
    glm::vec3 push = robot.transform().Forward() * -strengths[int(part)];
    AnimationController* winner = robot.Opponent().Get();
    if (!winner || !Hold(*winner, *torn)) {
        const std::vector<RobotPiece*> pieces = PiecesOf(*torn);
        for (RobotPiece* piece : pieces) {
            RobotDebris* thrown = RobotDebris::Throw(*piece, push);
            if (thrown && piece == pieces.front()) Spark(thrown->Object(), robot);
        }
    }
    torn->SetActive(false);
}

void RobotTearing::LetGo() {
    Trophy* held = FindFirst<Trophy>();
    if (!held) return;
    for (RobotPiece* piece : held->Object().GetAllInChildren<RobotPiece>()) RobotDebris::Throw(*piece, {0, -3, 0});
    Destroy(&held->Object());
}

void RobotTearing::ClearAway() {
    if (Trophy* held = FindFirst<Trophy>()) Destroy(&held->Object());
    for (RobotDebris* part : FindAll<RobotDebris>()) Destroy(&part->Object());
}
