#include "Test.h"
#include "config/Localization.h"
#include "core/Arenas.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/render/Particles.h"
#include "engine/render/Texture.h"
#include "engine/resources/Resources.h"
#include "fight/arena/ArenaFile.h"
#include "fight/arena/ArenaStage.h"
#include "fight/audio/AudioGroup.h"
#include "fight/fighter/AnimationController.h"
#include "fight/match/ArenaScenes.h"
#include "fight/match/Fight.h"
#include "fight/match/FightHands.h"
#include "fight/match/HeadlessFight.h"
#include "fight/match/MatchKinds.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/vfx/EffectBook.h"
#include "fight/vfx/ZELTVFXManager.h"

namespace {

ZELTVFXManager& Manager() {
    auto* manager = SceneObject::New("Effects")->Add<ZELTVFXManager>();
    engine::Frame();
    return *manager;
}

}  // namespace

TEST(FightEffects, EveryShippedEffectIsInTheEffectBook) {
    for (auto& data : Manager().m_VFXList) EXPECT_TRUE(EffectBook::Get().Find(data.m_VFXPrefab)) << data.m_VFXPrefab;
}

TEST(FightEffects, ThreeFinishedEffectsOfAKindAreKeptForReuse) {
    auto& manager = Manager();
    for (int i = 0; i < 4; ++i) manager.PlayVFX(eVfxNames::small_attack, nullptr, {0, 1, 0}, {1, 0, 0, 0});
    EXPECT_EQ(manager.m_VFXPool.size(), 4u);
    EXPECT_EQ(manager.GetAvailableVFXCountOfType(eVfxNames::small_attack), 0);
    ASSERT_TRUE(RunUntil([&] { return manager.GetAvailableVFXCountOfType(eVfxNames::small_attack) == 3; }, 5));
    engine::RunFrames(2);
    EXPECT_EQ(manager.m_VFXPool.size(), 3u);
    manager.PlayVFX(eVfxNames::small_attack, nullptr, {0, 1, 0}, {1, 0, 0, 0});
    EXPECT_EQ(manager.m_VFXPool.size(), 3u);
    EXPECT_FALSE(manager.m_VFXPool[0]->Get<Particles>()->Living().empty());
}

TEST(FightEffects, AnAttachedEffectFollowsItsRobotPartAndReturnsToThePool) {
    auto& manager = Manager();
    SceneObject* hand = SceneObject::New("Hand");
    manager.PlayVFX(eVfxNames::trail_effect1, hand, {0, 1, 0}, {1, 0, 0, 0}, true, 0.5f);
    ZELTVFXObject* effect = manager.m_VFXPool[0].Get();
    hand->transform.SetPosition({2, 0, 0});
    EXPECT_NEAR(effect->transform().Position().x, 2, 1e-4f);
    ASSERT_TRUE(RunUntil([&] { return effect->IsAvailable(); }, 1));
    EXPECT_EQ(effect->Object().Parent(), &manager.Object());
    EXPECT_NEAR(effect->transform().Position().x, 0, 1e-4f);
}

TEST(FightEffects, TheEffectBookSaysHowAnEffectFollowsItsPart) {
    auto& manager = Manager();
    const glm::quat ahead{1, 0, 0, 0}, aside = glm::angleAxis(1.5f, glm::vec3(0, 1, 0));
    SceneObject* neck = SceneObject::New("Neck");
    auto play = [&](eVfxNames name, bool isSticky) {
        manager.PlayVFX(name, neck, {0, 1, 0}, ahead, isSticky);
        engine::RunFrames(2);
        return manager.m_VFXPool.back().Get();
    };
    ZELTVFXObject *circuit = play(eVfxNames::ripoff_short_circuit, true),
                  *trail = play(eVfxNames::trail_effect1, false), *dust = play(eVfxNames::fall_impact_dust, false);
    neck->transform.SetPosition({2, 0, 0});
    neck->transform.SetRotation(aside);
    engine::RunFrames(1);
    EXPECT_NEAR(std::abs(glm::dot(circuit->transform().Rotation(), ahead)), 1, 1e-4f);
    EXPECT_NEAR(std::abs(glm::dot(trail->transform().Rotation(), aside)), 1, 1e-4f);
    EXPECT_NEAR(trail->transform().Position().x, 2, 1e-4f);
    EXPECT_NEAR(dust->transform().Position().y, 0, 1e-4f);
}

TEST(FightEffects, ASingleUseEffectIsDestroyedWhenItIsStopped) {
    SceneObject* hand = SceneObject::New("Hand");
    Manager().PlayVFX(eVfxNames::thruster, hand, {0, 1, 0}, {1, 0, 0, 0}, true, ZELTVFXManager::OwnKillTime, true);
    Ref<ZELTVFXObject> effect = hand->GetInChildren<ZELTVFXObject>();
    ASSERT_TRUE(effect);
    effect->StopVFX();
    EXPECT_FALSE(effect);
}

TEST(FightEffects, SkippingTheIntroStopsTheRobotsJets) {
    HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot()}, {}, FightHands::Human(1, 0.5f));
    auto opponent = [] { return Fight::Current().teams.GetCurrentOpponent(); };
    for (int left = 1800; left > 0 && !(opponent() && opponent()->GetState() == CharacterState::Intro); --left)
        fight.Step();
    ASSERT_EQ(opponent()->GetState(), CharacterState::Intro);
    auto& manager = Manager();
    manager.PlayVFX(eVfxNames::thruster, &opponent()->Object(), {0, 0, 0}, {1, 0, 0, 0}, true);
    Input::FeedKey(Key::Space, true);
    fight.Step();
    EXPECT_EQ(opponent()->GetState(), CharacterState::Stance);
    EXPECT_EQ(manager.GetAvailableVFXCountOfType(eVfxNames::thruster), 1);
    Input::FeedKey(Key::Space, false);
}

TEST(Arenas, EveryArenaHasItsMusicPictureNameAndStage) {
    for (int arena = 0; arena < Number(eArenaType::MAX); arena++) {
        std::string name = ArenaScenes::NameOf(eArenaType(arena));
        EXPECT_TRUE(Resources::Has<AudioManagerGroup>("14_AudioAssets/Arena/" + name)) << name;
        std::string picture = "03_UI_Assets/TexturesUI/Arenas/" + std::string(NameOf(eArenaType(arena)));
        EXPECT_TRUE(Resources::Has<engine::Texture>(picture)) << picture;
        EXPECT_TRUE(Localization::Has("k_ARENA_" + ToUpper(name))) << name;
        const MatchKind* cage = MatchKind::Of(eMatchType::SPECIAL_8, eArenaType(arena));
        EXPECT_EQ(cage->badge.type == eNodeBadgeType::MATCH_OVER_THE_EDGE, ArenaDrop::Of(name).behind > 0) << name;
        SceneObject* object = SceneObject::New(name);
        auto* stage = object->Add<ArenaStage>(name);
        EXPECT_GT(object->ChildCount(), 8u) << name;
        stage->Excite(1);
        engine::RunFrames(2);
        Destroy(object);
    }
}

TEST(Arenas, AnArenaBasedOnAnotherHasADropForThrownRobotsToo) {
    EXPECT_GT(ArenaDrop::Of("StadiumNew").deep, 0);
    EXPECT_GT(ArenaDrop::Of("RooftopDay").behind, 0);
    EXPECT_EQ(ArenaDrop::Of("Cave").deep, 0);
}
