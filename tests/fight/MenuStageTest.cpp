#include "Test.h"
#include "characters/CharMasterCollection.h"
#include "characters/CharacterDetails.h"
#include "characters/CharacterTypes.h"
#include "fight/menu/MenuCharacterBase.h"
#include "fight/menu/MenuManager.h"

TEST(MenuStage, ARobotIsSeenByTheScreenThatShowsItOnly) {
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
    MenuManagerEvents::OnCameraTransitionEvent(eMenuView::DEFAULT);  // before the robot is there
    engine::RunFrames(3);
    EXPECT_FALSE(turntable->Object().IsActive());
    engine::Reset();
}
