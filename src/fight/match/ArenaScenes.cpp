#include "fight/match/ArenaScenes.h"

#include <string>

#include "app/GameTypes.h"
#include "engine/scene/Scenes.h"
#include "fight/camera/GameCamera.h"
#include "fight/fighter/TapwellHandler.h"
#include "fight/match/InitBaseGame.h"
#include "fight/match/ZELTLevelManager.h"
#include "progression/MatchTypes.h"

namespace {

constexpr std::string_view names[] = {"Cave",          "City",    "CityStreet", "CityStreetDay", "Hangar",
                                      "Industrial",    "Rooftop", "RooftopDay", "Shipyard",      "Stadium",
                                      "StadiumCenter", "ThePit",  "Stadium_New"};
static_assert(std::size(names) == std::size_t(eArenaType::MAX));
static_assert(std::size(names) == std::size_t(eScene::QUARRY) - std::size_t(eScene::ARENA_1));

// The ring runs along x: the player stands on the left and looks to the right.
constexpr float SpawnX = 1.5f, IntroX = 0;

void Place(SceneObject* parent, const char* name, float x, float facing) {
    SceneObject* point = SceneObject::New(name, parent);
    point->transform.SetPosition({x, 0, 0});
    point->transform.SetAngles({0, facing, 0});
}

void BuildFight() {
    SceneObject::New("LevelManager")->Add<ZELTLevelManager>();
    SceneObject::New("TapwellHandler")->Add<TapwellHandler>();
}

void BuildArena() {
    SceneObject* required = SceneObject::New("RequiredObjects");
    Place(required, "PlayerIntro", -IntroX, 180);
    Place(required, "OpponentIntro", IntroX, 180);
    Place(required, "Player", -SpawnX, 90);
    Place(required, "Opponent", SpawnX, -90);
    Place(required, "ArenaShowCasePosition", 0, 0);
    SceneObject::New("Game Camera")->Add<GameCamera>();
    SceneObject::New("InitGame")->Add<InitGame>();
}

const bool registered = (ArenaScenes::Register(), true);

}  // namespace

void ArenaScenes::Register() {
    Scenes::Register(std::string(FightScene), BuildFight);
    for (std::string_view name : names) Scenes::Register(std::string(name), BuildArena);
}

std::span<const std::string_view> ArenaScenes::Names() { return names; }

eScene ArenaScenes::SceneOf(eArenaType arena) {
    int number = int(arena);
    return eScene(int(eScene::ARENA_1) + (number >= 0 && number < int(std::size(names)) ? number : 0));
}

std::string_view ArenaScenes::NameOf(eScene arena) {
    int number = int(arena) - int(eScene::ARENA_1);
    return number >= 0 && number < int(std::size(names)) ? names[number] : std::string_view();
}
