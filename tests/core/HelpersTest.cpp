#include <set>

#include "Test.h"
#include "core/MathHelper.h"
#include "core/ObjectPool.h"
#include "core/RandomSelector.h"
#include "core/SerializableDictionary.h"
#include "core/TextExtensions.h"
#include "engine/base/Json.h"

namespace {

TEST(HelpersTest, ValuesAsTablesAndScreensWriteThem) {
    EXPECT_EQ(ToTime(59.6), "00:00:59");
    EXPECT_EQ(ToTime(3661), "01:01:01");
    EXPECT_EQ(ToTime(86400 + 3661), "01:01:01:01");
    EXPECT_EQ(ToHex({1, 0, 0, 1}), "#FF0000FF");
    EXPECT_EQ(ToColor("#FF000080").a, 128 / 255.0f);
    EXPECT_EQ(ToVector("1  2 3"), glm::vec3(1, 0, 2));
    EXPECT_EQ(GetString({1.5f, -2, 0}), "1.5 -2 0");
    EXPECT_EQ(GetComponents("a,,b", ','), (std::vector<std::string>{"a", "", "b"}));
    EXPECT_EQ(MathHelper::Repeat(370, 0, 360), 10);
}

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

TEST(HelpersTest, ADictionaryIsStoredAsSortedLists) {
    SerializableDictionary<int, std::string> names;
    for (int key : {5, 1, 3}) names.Add(key, std::to_string(key));
    EXPECT_THROW(names.Add(3, "again"), std::invalid_argument);
    names.Set(1, "one");
    EXPECT_TRUE(names.Remove(5));
    EXPECT_EQ(PrintJson(names), R"({"_keys":[1,3],"_values":["one","3"]})");
    SerializableDictionary<int, std::string> cut;
    ASSERT_TRUE(ReadJson(R"({"_keys":[1,3],"_values":["one"]})", cut));
    EXPECT_FALSE(cut.ContainsKey(3));
}

}  // namespace
