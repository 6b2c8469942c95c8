#include <glm/geometric.hpp>

#include "Test.h"
#include "core/CharacterTypes.h"
#include "fight/body/RobotBody.h"
#include "fight/menu/MenuCharacterBase.h"
#include "fight/menu/MenuCharacterController.h"
#include "fight/menu/MenuManager.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

TEST(MenuStage, AShownRobotDisappearsWhenThePlayerGoesToAnotherScreen) {
    auto* turntable = SceneObject::New("Turntable")->Add<MenuCharacterBase>();
    turntable->State = eMenuView::SQUAD;
    SceneObject::New("Stage")->Add<MenuManager>();
    auto robot = CharMasterCollection::Instance().GetCharacter(eCharacterNames::UNIT_K7R, eRarity::STAR_1);
    MenuManagerEvents::OnCameraTransitionEvent(eMenuView::SQUAD);
    MenuManagerEvents::OnUnitPlayerPreviewEvent(robot->Info(), eMenuView::SQUAD, {});
    engine::RunFrames(3);
    EXPECT_TRUE(turntable->Object().IsActive());
    for (eMenuView other : {eMenuView::DEFAULT, eMenuView::FIGHT, eMenuView::HOME}) {
        MenuManagerEvents::OnCameraTransitionEvent(other);
        EXPECT_FALSE(turntable->Object().IsActive()) << NameOf(other);
    }
    MenuManagerEvents::OnCameraTransitionEvent(eMenuView::SQUAD);
    EXPECT_TRUE(turntable->Object().IsActive());
    MenuManagerEvents::OnUnitPlayerPreviewEvent(robot->Info(), eMenuView::SQUAD, {});
    MenuManagerEvents::OnCameraTransitionEvent(eMenuView::DEFAULT);  // before the robot has been loaded
    engine::RunFrames(3);
    EXPECT_FALSE(turntable->Object().IsActive());
    engine::Reset();
}

// For example, the player may open the inbox before accepting an opponent. The team must be hidden there.
TEST(MenuStage, ATeamIsVisibleOnlyOnTheScreenBeforeAFight) {
    auto* turntable = SceneObject::New("Turntable")->Add<MenuCharacterBase>();
    turntable->State = eMenuView::FIGHT;
    SceneObject::New("Stage")->Add<MenuManager>();
    auto robot = CharMasterCollection::Instance().GetCharacter(eCharacterNames::UNIT_K7R, eRarity::STAR_1);
    for (eMenuView view : {eMenuView::FIGHT, eMenuView::DEFAULT, eMenuView::FIGHT}) {
        MenuManagerEvents::OnCameraTransitionEvent(view);
        if (view == eMenuView::FIGHT) MenuManagerEvents::ShowTeam({robot->Info(), robot->Info()}, true, view);
        engine::RunFrames(3);
        EXPECT_EQ(turntable->Object().IsActive(), view == eMenuView::FIGHT);
    }
    engine::Reset();
}

TEST(MenuStage, ARobotLooksBeatenOnlyWhereTheScreenAsksForIt) {
    SceneObject::New("Turntable")->Add<MenuCharacterBase>()->State = eMenuView::PAGE;
    auto* stage = SceneObject::New("Stage")->Add<MenuManager>();
    auto robot = CharMasterCollection::Instance().GetCharacter(eCharacterNames::UNIT_K7R, eRarity::STAR_1);
    auto headOn = [&](MenuManagerEvents::UnitPreviewCallback shown) {
        MenuManagerEvents::ShowBesidePage({robot->Info()}, std::move(shown));
        engine::RunFrames(60);
        return stage->UnitPlayer()->Get<RobotBody>()->Joint(RobotSkeleton::Head)->transform.Position().y;
    };
    float upright = headOn({});
    EXPECT_LT(headOn(MenuManagerEvents::Stands(0)), upright - 0.05f);
    EXPECT_NEAR(headOn({}), upright, 0.02f);
    engine::Reset();
}

TEST(MenuStage, TheCameraReturnsToItsPlaceForTheNextScreen) {
    SceneObject* place = SceneObject::New("View");
    place->transform.SetPosition({0, 1.5f, -5.2f});
    place->Add<MenuCamera>()->state = eMenuView::SQUAD;
    auto* stage = SceneObject::New("Stage")->Add<MenuManager>();
    stage->cameraMain = SceneObject::New("Eye");
    auto away = [&] { return glm::distance(stage->cameraMain->transform.Position(), place->transform.Position()); };
    MenuManagerEvents::OnCameraTransitionEvent(eMenuView::SQUAD);
    engine::RunFrames(2);
    MenuManagerEvents::OnCameraLookEvent(30, 2);  // the player looks at the robot from above, and from close by
    engine::RunFrames(60);
    EXPECT_GT(away(), 1);
    MenuManagerEvents::OnCameraTransitionEvent(eMenuView::SQUAD);
    engine::RunFrames(240);
    EXPECT_LT(away(), 0.01f);
    engine::Reset();
}
