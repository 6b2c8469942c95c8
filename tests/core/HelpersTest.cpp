#include <set>

#include "Test.h"
#include "core/ObjectPool.h"
#include "core/RandomSelector.h"

namespace {

TEST(HelpersTest, APooledObjectLeavesTheGameAndComesBack) {
    SceneObject* scene = SceneObject::New("scene");
    EXPECT_EQ(ObjectPool::GetObject("spark", [] { return SceneObject::New(""); }), nullptr);
    scene->Add<ObjectPool>();
    SceneObject* foreign = SceneObject::New("spark", scene);
    EXPECT_TRUE(ObjectPool::Pool(*foreign));
    EXPECT_FALSE(foreign->IsActive());
    int made = 0;
    auto make = [&] { return ++made, SceneObject::New("", scene); };
    EXPECT_EQ(ObjectPool::GetObject("spark", make), foreign);
    EXPECT_TRUE(foreign->IsActive());
    EXPECT_NE(ObjectPool::GetObject("spark", make), foreign);
    EXPECT_EQ(made, 1);
    Destroy(scene);
}

TEST(HelpersTest, ChanceKeepsToItsWeights) {
    std::vector<int> weights{3, 0, 7};
    int drawn[3] = {};
    for (int i = 0; i < 10000; ++i)
        ++drawn[PickByWeight(
                    weights, [](int weight) { return weight; }, 10) -
                weights.data()];
    EXPECT_NEAR(drawn[0], 3000, 300);
    EXPECT_EQ(drawn[1], 0);

    SceneObject* object = SceneObject::New("selector");
    auto* selector = object->Add<RandomSelector>();
    selector->names = {"A", "B", "C"};
    std::set<std::string> round;
    for (int i = 0; i < 3; ++i) selector->RandomizeControlSet(), round.insert(selector->current);
    EXPECT_EQ(round.size(), 3u);
    Destroy(object);
}

}  // namespace
