#include "Test.h"
#include "engine/render/Drawable.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "fight/arena/CrowdCards.h"
#include "fight/body/ModifierController.h"
#include "fight/body/OrbController.h"
#include "fight/body/PartTemplate.h"
#include "fight/body/RobotBody.h"
#include "fight/body/WeaponScript.h"
#include "fight/body/ZaderArmController.h"
#include "fight/fighter/ModifierManager.h"
#include "fight/fighter/QuickCharacterController.h"
#include "fight/menu/MenuCharacterBase.h"
#include "fight/vfx/VFXManager.h"
#include "fight/view/FightEye.h"
#include "fight/view/PostProcessingScriptable.h"
#include "ui/settings/QualityCheck.h"
#include "ui/settings/QualityLevel.h"

namespace {

void ExpectNear(glm::vec3 seen, glm::vec3 wanted) {
    for (int axis = 0; axis < 3; ++axis) EXPECT_NEAR(seen[axis], wanted[axis], 1e-3f) << "axis " << axis;
}

}  // namespace

TEST(OlderEffects, AppearOnTheOtherSideIfTheyAreMirrored) {
    auto* manager = SceneObject::New("Effects")->Add<VFXManager>();
    engine::Frame();
    SceneObject* hand = SceneObject::New("Hand");
    hand->transform.SetPosition({1, 1.5f, 1});
    struct {
        eVFXName effect;
        int mirror;
        glm::vec3 place;
        float turn;
    } cases[] = {{eVFXName::Weak, 1, {0.8f, 1.6f, 1}, 180},
                 {eVFXName::Weak, -1, {1.2f, 1.6f, 1}, 0},
                 {eVFXName::FX_Ground_Impact_Heavy, -1, {1, 0, 1}, 0}};
    for (auto& [effect, mirror, place, turn] : cases) {
        manager->PlayVFX(effect, hand, mirror, {0.2f, 0.1f, 0});
        VFXObject& shown = *manager->m_VFXPool.back();
        ExpectNear(shown.transform().Position(), place);
        EXPECT_NEAR(std::abs(shown.transform().Angles().y), turn, 0.1f);
    }
}

TEST(SceneParts, OrbsAndSecondArmsFollowTheRobotWithADelay) {
    SceneObject* base = SceneObject::New("Base");
    auto* orbs = base->Add<OrbController>();
    SceneObject* orb = SceneObject::New("Orb");
    orb->transform.SetPosition({1, 0, 0});
    orbs->leftOrb = orb;
    engine::Frame();
    base->transform.SetPosition({1, 0, 0});
    engine::Frame();
    EXPECT_GT(orb->transform.Position().x, 1.05f);
    EXPECT_LT(orb->transform.Position().x, 1.9f);
    base->transform.SetPosition({10, 0, 0});
    engine::Frame();
    EXPECT_NEAR(orb->transform.Position().x, 11, 1e-3f);  // the orb was too far away, so it has jumped to its place

    auto* arms = SceneObject::New("Arms")->Add<ZaderArmController>();
    SceneObject *upper = SceneObject::New("Upper"), *lower = SceneObject::New("Lower");
    arms->lUpperArm = upper, arms->lUpperArmLower = lower;
    std::vector<float> seen;
    for (int i = 0; i < 6; ++i) {
        upper->transform.SetLocalAngles({0, 10.0f * float(i), 0});
        engine::Frame();
        seen.push_back(std::round(lower->transform.LocalAngles().y));
    }
    EXPECT_EQ(seen, (std::vector<float>{0, 10, 20, 0, 10, 20}));
}

TEST(SceneParts, ADragTurnsTheRobotFromItsSecondMovementOn) {
    auto* robot = SceneObject::New("Robot")->Add<MenuCharacterBase>();
    robot->SetRotation({200, 0});
    EXPECT_EQ(robot->Speed(), 0);
    robot->SetRotation({200, 0});
    EXPECT_EQ(robot->Speed(), -5000);
    engine::RunFrames(120);
    EXPECT_NEAR(robot->Speed(), 0, 1);
    robot->ResetRotation();
    EXPECT_NEAR(robot->transform().LocalAngles().y, 0, 1e-3f);
}

TEST(SceneParts, CameraFiltersAreListedOnceAndSwitchedTogether) {
    auto* finish = SceneObject::New("Camera")->Add<PostProcessingScriptable>();
    PostProcessingRegistry::Register(finish);
    EXPECT_EQ(PostProcessingRegistry::Count(), 1u);
    finish->m_PPSettingsPath = PostProcessingScriptable::SpecialPath;
    finish->RefreshAssets();
    EXPECT_GT(Renderer::Look().exposure, 1);
    EXPECT_GT(Renderer::Look().flares, 0);
    EXPECT_TRUE(Renderer::Look().dirt);
    auto own = Make<PostProcessSettings>();
    EXPECT_TRUE(Renderer::Look().hasFineFocus);
    own->m_bSmartBlur = false;
    own->m_bHQBloom = true, own->m_fBloomIntensities = {2, 1, 1, 0};
    own->m_LUTPath = "PostProcessSettings/LensDirt", own->m_fColorGradingMult = 0.5f;  // any picture will do
    finish->m_PPSettingsPath.clear(), finish->m_PPSettings = own;
    finish->Refresh();
    EXPECT_EQ(Renderer::Look().glows[0], 2);
    EXPECT_FALSE(Renderer::Look().hasFineFocus);
    EXPECT_TRUE(Renderer::Look().table);
    EXPECT_EQ(Renderer::Look().tablePart, 0.5f);
    Renderer::Look().saturation = 0.5f;  // as if the next scene had already set this value, which must be kept
    PostProcessingRegistry::DisableAllPPs();
    EXPECT_FALSE(finish->IsEnabled());
    EXPECT_EQ(Renderer::Look().exposure, 1);
    EXPECT_EQ(Renderer::Look().saturation, 0.5f);
    EXPECT_EQ(Renderer::Look().flares, engine::SceneLook().flares);
    EXPECT_EQ(Renderer::Look().glows[0], 1);
    EXPECT_FALSE(Renderer::Look().dirt || Renderer::Look().table);
    EXPECT_TRUE(Renderer::Look().hasFineFocus);
    for (int level : {6, 3, 6}) {  // graphics levels, as if the player had chosen them
        QualityLevel::m_iQualityLevel = level;
        QualityCheck::OnQualityChanged();
        EXPECT_EQ(finish->IsEnabled(), level == 6);
    }
    Destroy(&finish->Object());
    EXPECT_EQ(PostProcessingRegistry::Count(), 0u);
}

TEST(SceneParts, TheTwoLowestQualitiesHaveNoLensFlares) {
    auto* eye = SceneObject::New("Eye")->Add<FightEye>();
    for (int level : {2, 1, 0}) {
        QualityLevel::m_iQualityLevel = level;
        engine::RunFrames(1);
        EXPECT_EQ(Renderer::Look().flares > 0, level == 2);
    }
    QualityLevel::m_iQualityLevel = 6;
    Destroy(&eye->Object());
}

TEST(RobotModel, ShowsWeaponsAndCanHideItsHead) {
    SceneObject* robot = SceneObject::New("Robot");
    robot->Add<RobotBody>("gravecaller");
    auto* model = robot->Add<QuickCharacterController>();
    model->Reset();
    EXPECT_TRUE(model->GetNodeForWeapon("Robot R Hand"));
    model->EnableWeapon("no such weapon", false, {});
    EXPECT_TRUE(model->m_weaponsList.empty());

    model->EnableWeapon("gravecaller_Weapon", false, {});
    SceneObject* spade = model->FindWeapon("gravecaller_Weapon");
    ASSERT_TRUE(spade);
    auto shown = [](SceneObject& object) {
        int count = 0;
        for (auto* piece : object.GetAllInChildren<RobotPiece>()) count += piece->IsRunning();
        return count;
    };
    EXPECT_EQ(shown(*spade), 0);  // the weapon is hidden until its clip has placed it
    engine::RunFrames(4);
    EXPECT_GT(shown(*spade), 0);
    EXPECT_EQ(spade->Parent()->name, "Robot L Hand");  // an opponent holds its weapon in this hand
    model->DisableWeapon("gravecaller_Weapon");
    EXPECT_FALSE(spade->IsActive());

    SceneObject* head = robot->FindChild("Robot Head");
    EXPECT_GT(shown(*head), 0);
    model->EnableDisableMeshRender(false, head);
    EXPECT_EQ(shown(*head), 0);
    model->EnableDisableMeshRender(true);
    EXPECT_GT(shown(*head), 0);
}

TEST(Crowd, PeopleStandOnTheFloorAndAreAsTallAsRealOnes) {
    for (const CrowdCards::Person& person : CrowdCards::Get().people) {
        EXPECT_NEAR(person.calm->Low().y, 0, 0.05f) << "people stand on the floor";
        EXPECT_NEAR(person.calm->High().y, 1.76f, 0.05f);
        EXPECT_GT(person.cheering->High().y, 1.7f);
        EXPECT_LT(person.calm->High().x - person.calm->Low().x, 1);
    }
}

TEST(Crowd, EveryLampLightsWhatItReaches) {
    SceneObject* object = SceneObject::New("Lamp");
    auto* lamp = object->Add<Light>(Light::Kind::Spot, Color::White, 2.0f);  // shines along +z
    lamp->range = 10, lamp->angle = 60;
    float near = Light::AllAt({0, 0, 2}).r, far = Light::AllAt({0, 0, 6}).r;
    EXPECT_GT(near, far);
    EXPECT_GT(far, 0);
    EXPECT_EQ(Light::AllAt({0, 0, 11}).r, 0) << "beyond its range";
    EXPECT_EQ(Light::AllAt({0, 0, -2}).r, 0) << "behind it";
    SceneObject::New("Another")->Add<Light>(Light::Kind::Sun, Color::White, 1.0f);
    EXPECT_NEAR(Light::AllAt({0, 0, 2}).r, near + 1, 1e-4f);
}
