#include "fight/match/FightScenes.h"

#include "engine/scene/Scenes.h"
#include "fight/camera/GameCamera.h"
#include "fight/fighter/TapwellHandler.h"
#include "fight/match/ArenaScenes.h"
#include "fight/match/InitBaseGame.h"
#include "fight/match/ZELTLevelManager.h"

namespace {

// Metres from the ring's middle, along the x axis: where the robots begin the fight, and where they stand in their
// intros. The player's robot stands on the left and faces right.
constexpr float SpawnX = 1.5f, IntroX = 0;

void Place(SceneObject* parent, const char* name, glm::vec3 at, float facing) {
    SceneObject* point = SceneObject::New(name, parent);
    point->transform.SetPosition(at);
    point->transform.SetAngles({0, facing, 0});
}

void BuildFight() {
    SceneObject::New("LevelManager")->Add<ZELTLevelManager>();
    SceneObject::New("TapwellHandler")->Add<TapwellHandler>();
}

void BuildArena() {
    SceneObject* required = SceneObject::New("RequiredObjects");
    Place(required, "PlayerIntro", {-IntroX, 0, 0}, 180);
    Place(required, "OpponentIntro", {IntroX, 0, 0}, 180);
    Place(required, "Player", {-SpawnX, 0, 0}, 90);
    Place(required, "Opponent", {SpawnX, 0, 0}, -90);
    Place(required, "ArenaShowCasePosition", {0, 2.2f, -7.5f}, 0);
    SceneObject::New("Game Camera")->Add<GameCamera>();
    SceneObject::New("InitGame")->Add<InitBaseGame>();
}

const bool areScenesRegistered = (FightScenes::Register(), true);

}  // namespace

void FightScenes::Register() {
    Scenes::Register(std::string(Fight), BuildFight);
    for (const std::string& name : ArenaScenes::Names()) Scenes::Register(name, BuildArena);
}
