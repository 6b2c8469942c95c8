#include "fight/match/ArenaScenes.h"

#include <cctype>

#include "engine/scene/Scenes.h"
#include "fight/camera/GameCamera.h"
#include "fight/fighter/TapwellHandler.h"
#include "fight/match/InitBaseGame.h"
#include "fight/match/ZELTLevelManager.h"
#include "progression/Arenas.h"

namespace {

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
    SceneObject::New("InitGame")->Add<InitBaseGame>();
}

const bool registered = (ArenaScenes::Register(), true);

}  // namespace

void ArenaScenes::Register() {
    Scenes::Register(std::string(FightScene), BuildFight);
    for (const std::string& name : Names()) Scenes::Register(name, BuildArena);
}

std::vector<std::string> ArenaScenes::Names() {
    std::vector<std::string> names;
    for (int arena = 0; arena < Number(eArenaType::MAX); arena++) names.push_back(NameOf(eArenaType(arena)));
    return names;
}

std::string ArenaScenes::NameOf(eArenaType arena) {
    bool known = arena > eArenaType::NONE && arena < eArenaType::MAX, capital = true;
    std::string name;
    for (char letter : engine::NameOf(known ? arena : eArenaType::CAVE)) {
        if (letter != '_') name += capital ? letter : char(std::tolower(letter));
        capital = letter == '_';
    }
    return name;
}
