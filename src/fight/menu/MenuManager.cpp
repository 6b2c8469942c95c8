#include "fight/menu/MenuManager.h"

#include <glm/glm.hpp>

#include "core/CharacterTypes.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/input/Feedback.h"
#include "engine/render/Material.h"
#include "engine/scene/Time.h"
#include "engine/widgets/UIRoot.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"
#include "fight/menu/CameraController.h"
#include "fight/menu/MenuCharacterBase.h"
#include "fight/menu/MenuCharacterController.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "robots/Outfits.h"
#include "robots/SquadInfo.h"

using Events = MenuManagerEvents;

void Events::ShowTeam(const std::vector<SquadInfo>& robots, bool player, eMenuView place, UnitPreviewCallback shown) {
    OnUnitFriendsEvent({robots.begin() + !robots.empty(), robots.end()}, player);
    auto& show = player ? OnUnitPlayerPreviewEvent : OnUnitOpponentPreviewEvent;
    show(robots.empty() ? SquadInfo() : robots[0], place, std::move(shown));
}

void Events::ShowBesidePage(const std::vector<SquadInfo>& robots, UnitPreviewCallback shown) {
    OnCameraTransitionEvent(eMenuView::PAGE);
    ShowTeam(robots, true, eMenuView::PAGE, std::move(shown));
}

Events::UnitPreviewCallback Events::Stands(float health) {
    return [health](MenuCharacterBase*) {
        auto* unit = MenuManager::Instance() ? MenuManager::Instance()->UnitPlayer() : nullptr;
        if (auto* body = unit ? unit->Get<RobotBody>() : nullptr) body->StandHurt(health);
        OnUnitAnimEvent(health > 0 ? eMenuUnitAnim::OnIdle : eMenuUnitAnim::OnKnockedOut, {});
    };
}

Ref<MenuManager> MenuManager::_instance;

void MenuManager::Created() {
    if (_instance) return Destroy(&Object());
    _instance = this;
    for (auto* marker : FindAll<MenuCamera>()) cameraObjects.push_back(marker);
    for (auto* base : FindAll<MenuCharacterBase>()) unitBases.push_back(base);
    engine::Material::SetGlobal("_ShadowPlaneLocY", 0.07f);
    Events::OnUnitPlayerPreviewEvent.Add(this, &MenuManager::OnUnitPlayerPreview);
    Events::OnUnitOpponentPreviewEvent.Add(this, &MenuManager::OnUnitOpponentPreview);
    Events::OnUnitFriendsEvent.Add(this, &MenuManager::OnUnitFriends);
    Events::OnUnitAnimEvent.Add(this, &MenuManager::OnUnitAnim);
    Events::OnCameraTransitionEvent.Add(this, &MenuManager::OnCameraTransition);
    Events::OnCameraZoomEvent.Add(this, &MenuManager::OnCameraZoom);
    Events::OnCameraShakeEvent.Add(this, &MenuManager::OnCameraShake);
    Events::OnCameraLookEvent.Add(this, [this](float degrees, float steps) {
        if (CameraController* look = Look()) look->Tilt(degrees), look->Approach(steps);
    });
    UIRoot::OnResize.Add(this, [this] {
        const MenuCamera* marker = cameraTransition ? nullptr : MarkerOf(cameraState);
        if (marker) cameraMain->transform.SetPosition(marker->Position());
    });
    Events::OnCameraPinEvent.Add(this, [this] {
        CameraController* look = Look();
        if (look && UnitPlayer()) look->Play(UnitPlayer()->Object());
    });
}

void MenuManager::Destroyed() {
    if (_instance.Get() == this || !_instance) _instance = nullptr;
    for (Side& side : sides_)
        if (side.unit) side.unit->DestroyUnit();
}

namespace {

bool Shows(eMenuView view, eMenuView place) {
    using enum eMenuView;
    if (place == SQUAD) return view == SQUAD || view == SQUAD_UPGRADE || view == ZOOM;
    return place == LOOT || view == place;
}

float ScaleFor(const MenuCharacterController& unit, eMenuView view) {
    using enum eMenuView;
    float room = view == PAGE ? 2.3f : view == FIGHT ? 2.45f : view == SQUAD ? 2.4f : view == HOME ? 2.5f : 2.8f;
    auto* body = unit.Get<RobotBody>();
    return body ? std::min(1.0f, room / body->Look().Top()) : 1;
}

}  // namespace

void MenuManager::SetUnit(MenuCharacterController* unit, bool player) {
    Side& side = sides_[!player];
    if (!unit || !side.base) return;
    side.base->ResetRotation();
    eMenuView view = side.base->State;
    unit->EnableUnit(&side.base->Object(), view == eMenuView::LOOT ? 1 : side.scale * ScaleFor(*unit, view));
    side.unit = unit;
    if (auto* body = unit->Get<RobotBody>()) body->Restore();
    std::exchange(side.callback, {})(side.base.Get());
}

void MenuManager::DisableUnit(bool player) {
    StopRoutine(player ? "DelayedEnableUnitPlayer" : "DelayedEnableUnitOpponent");
    if (sides_[!player].unit) sides_[!player].unit->DisableUnit();
}

void MenuManager::OnUnitPlayerPreview(const SquadInfo& info, eMenuView state, UnitPreviewCallback callback) {
    Preview(info, state, std::move(callback), true);
}
void MenuManager::OnUnitOpponentPreview(const SquadInfo& info, eMenuView state, UnitPreviewCallback callback) {
    Preview(info, state, std::move(callback), false);
}

void MenuManager::Preview(const SquadInfo& info, eMenuView state, UnitPreviewCallback callback, bool player) {
    Side& side = sides_[!player];
    side.base = nullptr, side.callback = {};
    if (!info.Valid()) return OnUnitFriends({}, player), DisableUnit(player);
    side.callback = std::move(callback);
    for (auto& base : unitBases)
        if (base && !side.base && base->State == state && base->Opponent != player) side.base = base;
    RestartRoutine(player ? "DelayedEnableUnitPlayer" : "DelayedEnableUnitOpponent", DelayedEnableUnit(info, player));
}

Routine MenuManager::DelayedEnableUnit(SquadInfo info, bool player) {
    if (player && !IsDefined(info.ID)) info.ID = eCharacterNames::Platzhalter;
    auto robot = CharMasterCollection::Instance().GetCharacter(info.ID, info.Rarity);
    Side& side = sides_[!player];
    std::string mesh = robot ? Outfits::LookOf(robot->m_prefabName, info.Outfit) : "";
    if (side.unit && side.unit->IsUnit(mesh)) {
        if (player) ShowPlayersPlace();
        SetUnit(side.unit.Get(), player);
        co_return;
    }
    if (side.unit) side.unit->DestroyUnit();
    co_await EndOfFrame();
    if (robot) side.scale = robot->GetCharacterHeight();
    MenuCharacterController* unit =
        side.base ? MenuCharacterController::Make(mesh, player, &side.base->Object()) : nullptr;
    if (!unit) {
        Log::Error("MenuManager", "Invalid Unit UI! {}", info.Text());
        co_return;
    }
    if (player) ShowPlayersPlace();
    SetUnit(unit, player);
}

// Hides the turntable with the player's robot while the camera shows another view. Only the turntable among the loot
// cases always stays. The player may have left the view before the robot was loaded.
void MenuManager::ShowPlayersPlace() {
    if (auto& base = sides_[0].base) base->Object().SetActive(Shows(view_, base->State));
}

// In a narrow window, robots that stand beside widgets are further away, by this factor.
static float LessRoom() { return std::clamp(1900 / UIRoot::Screen().x, 1.0f, 1.3f); }

void MenuManager::OnUnitFriends(const std::vector<SquadInfo>& robots, bool player) {
    eMenuView place = view_ == eMenuView::PAGE ? view_ : eMenuView::FIGHT;
    // x is outwards, z is away from the camera
    constexpr glm::vec3 duel[] = {{1.45f, 0, 1.4f}, {1.3f, 0, 2.8f}}, page[] = {{1.36f, 0, 1}, {-0.7f, 0, 1.1f}};
    const glm::vec3* places = place == eMenuView::PAGE ? page : duel;
    auto& friends = sides_[!player].friends;
    for (auto& unit : friends)
        if (unit) unit->DestroyUnit();
    friends.clear();
    auto base =
        std::ranges::find_if(unitBases, [&](auto& it) { return it && it->State == place && it->Opponent != player; });
    if (base == unitBases.end()) return;
    (*base)->isCrowded = !robots.empty();
    const glm::vec3 back = glm::mix(glm::vec3(-0.1f, 0, 1.3f), glm::vec3(-1.8f, 0, 6.3f), LessRoom() - 1);
    if (place == eMenuView::PAGE) (*base)->transform().SetLocalPosition(robots.empty() ? glm::vec3(0) : back);
    for (std::size_t i = 0; i < std::min(robots.size(), std::size(duel)); ++i) {
        auto robot = CharMasterCollection::Instance().GetCharacter(robots[i].ID, robots[i].Rarity);
        SceneObject* table = &(*base)->Object();
        auto* unit =
            robot ? MenuCharacterController::Make(Outfits::LookOf(robot->m_prefabName, robots[i].Outfit), player, table)
                  : nullptr;
        if (!unit) continue;
        unit->EnableUnit(table, ScaleFor(*unit, place));
        glm::vec3 at = places[i] * glm::vec3(player ? -1 : 1, 1, 1);
        unit->transform().SetLocalPosition(glm::inverse(table->transform.LocalRotation()) * at);
        friends.push_back(unit);
    }
}

void MenuManager::OnUnitAnim(eMenuUnitAnim anim, eCharacterColors robotClass) {
    if (UnitPlayer()) UnitPlayer()->AnimUnit(MenuCharacterController::eCharAnimStates(int(anim)), robotClass);
}

glm::vec3 MenuCamera::Position() const {
    glm::vec3 place = transform().Position();
    if (fromLeft > 0 || state == eMenuView::FIGHT) place.z *= LessRoom();
    // Metres that one unit of the screen covers at this distance.
    float unit = 2 * std::tan(glm::radians(17.0f)) * std::abs(place.z) / 1080;
    float width = UIRoot::Screen().x;
    if (state == eMenuView::HOME) width = std::min(width, 1920.0f);
    if (fromLeft > 0) place.x = (0.5f - fromLeft) * width * unit;
    return place;
}

const MenuCamera* MenuManager::MarkerOf(eMenuView state) const {
    for (auto& marker : cameraObjects)
        if (marker && marker->state == state) return marker.Get();
    return nullptr;
}

// Null unless the camera has arrived at the squad's view.
CameraController* MenuManager::Look() {
    bool isThere = cameraMain && cameraState == eMenuView::SQUAD && !cameraTransition;
    return isThere ? cameraMain->GetOrAdd<CameraController>() : nullptr;
}

// A screen may ask for the view that is already shown. If the player has looked around, the camera then returns.
void MenuManager::OnCameraTransition(eMenuView newState) {
    auto* look = cameraMain ? cameraMain->Get<CameraController>() : nullptr;
    const bool isAway = newState != cameraState || (look && look->IsOn());
    if (look) look->Reset();
    view_ = newState;
    ShowPlayersPlace();
    if (isAway) RestartRoutine("DelayedCameraTransition", DelayedCameraTransition(newState));
}

void MenuManager::OnCameraZoom(glm::vec3 position, glm::vec3 rotation, float time) {
    zoomPosition = position, zoomRotation = rotation, zoomTime = time;
    OnCameraTransition(eMenuView::ZOOM);
}

namespace {

// Approaches a target like a soft spring that never overshoots.
float Damp(float from, float to, float& speed, float smoothTime, float step) {
    float omega = 2 / std::max(smoothTime, 1e-4f), x = omega * step, change = from - to;
    float keep = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x), pull = (speed + omega * change) * step;
    speed = (speed - omega * pull) * keep;
    return to + (change + pull) * keep;
}

float NearestAngle(float angle, float to) { return angle + std::round((to - angle) / 360) * 360; }

float MoveTime(eMenuView from, eMenuView to, const MenuCamera& marker) {
    using enum eMenuView;
    if (from == INTRO) return 1;
    if (to == LOOT && (from == LOOT_OUTER || from == LOOT_INNER)) return 0.5f;
    if (to == SQUAD && from == SQUAD_UPGRADE) return 0.25f;
    return marker.transitionTime;
}

struct CameraMove {
    glm::vec3 from, fromAngles, to = from, toAngles = fromAngles;
    float time = 0.75f;
    glm::vec3 at = from, angles = fromAngles, speed{0}, turnSpeed{0};

    // The camera leaves on one side, and comes in on the other.
    bool slides = false;
    float slideLeft = 0;
    glm::vec3 slideFrom{0}, slideTo{0};

    void GoTo(const MenuCamera& after, const MenuCamera* before, float seconds) {
        to = after.Position(), toAngles = after.Rotation();
        time = slideLeft = seconds;
        slides = before && before->transitionOffset > 0 && after.transitionOffset > 0;
        if (!slides) return;
        float side = to.x - from.x > 0 ? 1.0f : -1.0f;
        slideFrom = before->Position() + glm::vec3(before->transitionOffset * side, 0, 0);
        slideTo = to - glm::vec3(after.transitionOffset * side, 0, 0);
    }

    bool IsThere() const { return glm::distance(at, to) <= 1e-5f && glm::distance(angles, toAngles) <= 1e-5f; }

    void Step(float step) {
        if (slides) {
            slideLeft -= step;
            at = glm::mix(from, slideFrom, glm::smoothstep(0.0f, 1.0f, 1 - slideLeft / time));
            if (slideLeft <= 0) at = slideTo, slides = false;
        }
        for (int axis = 0; axis < 3; ++axis) {
            if (!slides) at[axis] = Damp(at[axis], to[axis], speed[axis], time, step);
            angles[axis] =
                Damp(NearestAngle(angles[axis], toAngles[axis]), toAngles[axis], turnSpeed[axis], time, step);
        }
    }
};

}  // namespace

Routine MenuManager::DelayedCameraTransition(eMenuView newState) {
    if (!cameraMain) co_return;
    engine::Transform& camera = cameraMain->transform;
    CameraMove move{camera.Position(), camera.Angles()};
    cameraTransition = true;
    if (newState == eMenuView::ZOOM) move.to = zoomPosition, move.toAngles = zoomRotation, move.time = zoomTime;
    else if (const MenuCamera* after = MarkerOf(newState))
        move.GoTo(*after, MarkerOf(cameraState), MoveTime(cameraState, newState, *after));
    if (cameraState == eMenuView::NONE) move.time = 0;
    cameraState = newState;
    float left = move.time > 0 ? move.time + 3 : 0;
    while (left > 0 && !move.IsThere()) {
        left -= Time::Delta();
        move.Step(Time::Delta());
        camera.SetPosition(move.at);
        camera.SetAngles(move.angles);
        co_await NextFrame();
    }
    camera.SetPosition(move.to);
    camera.SetAngles(move.toAngles);
    cameraTransition = false;
}

void MenuManager::OnCameraShake(eCameraShake shake) {
    if (!Feedback::IsOn()) return;
    constexpr std::pair<float, float> shakes[] = {{0, 0}, {0.3f, 0.2f}, {0.4f, 0.3f}, {0.5f, 0.4f}};
    auto [amplitude, duration] = shakes[std::clamp(int(shake), 0, 3)];
    // While the stage already shakes, its current position isn't the one to which it must return.
    if (!IsRoutineRunning("DelayedCameraShake")) atRest = transform().Position();
    RestartRoutine("DelayedCameraShake", DelayedCameraShake(amplitude, duration));
}

// Shakes the stage, at full strength for half of the time, and then less and less.
Routine MenuManager::DelayedCameraShake(float amplitude, float duration) {
    for (float left = duration; left > 0 && amplitude > 0; left -= Time::Delta()) {
        float strength = amplitude * (1 - glm::clamp((1 - left / duration) * 2 - 1, 0.0f, 1.0f));
        transform().SetPosition(
            atRest + glm::vec3(Random::Show.Range(-strength, strength), Random::Show.Range(-strength, strength), 0));
        co_await NextFrame();
    }
    transform().SetPosition(atRest);
}
