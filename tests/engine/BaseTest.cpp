#include "Test.h"
#include "engine/base/Enum.h"
#include "engine/base/Fields.h"
#include "engine/base/Sort.h"

namespace {

ENUM(eSide, NULL_ = -1, LEFT, RIGHT = 1 << 3, BOTH = RIGHT | 3, AGAIN = LEFT)

struct Inner {
    int depth = 0;
    FIELDS(depth)
};
struct Base {
    virtual ~Base() = default;
    int id = 7;
    FIELDS(id)
};
struct Outer : Base {
    std::string name = "n";
    Ptr<Inner> shared = Make<Inner>();
    std::vector<Ptr<Inner>> list;
    FIELDS_OF(Base, name, shared, list)
};

TEST(Base, EnumerationsAreNamedAndParsed) {
    EXPECT_EQ(NameOf(eSide::NULL_), "NULL");
    EXPECT_EQ(NameOf(eSide::BOTH), "BOTH");
    EXPECT_EQ(NameOf(eSide(0)), "LEFT");
    EXPECT_EQ(NameOf(eSide(77)), "");
    EXPECT_EQ(ParseEnum<eSide>("BOTH"), eSide::BOTH);
    EXPECT_EQ(ParseEnum<eSide>(" BOTH\t"), eSide::BOTH);
    EXPECT_EQ(int(ParseEnum<eSide>("BOTH")), 11);
    EXPECT_EQ(ParseEnum<eSide>("-1"), eSide::NULL_);
    EXPECT_EQ(int(ParseEnum<eSide>(" 11\r")), 11) << "a number with the line break of another system";
    EXPECT_EQ(ParseEnum<eSide>("up", eSide::RIGHT), eSide::RIGHT);
    EXPECT_EQ(EnumValues<eSide>().size(), 5u);
}

TEST(Base, FieldsOfTheBaseClassComeBeforeThoseOfTheDerivedOne) {
    Outer record;
    std::string names;
    ForEachField(record, [&](std::string_view name, auto&) { names += std::string(name) + " "; });
    EXPECT_EQ(names, "id name shared list ");
}

TEST(Base, ACloneSharesNoDataWithTheOriginal) {
    Outer record;
    record.list = {Make<Inner>(), record.shared};
    Outer copy = Clone(record);
    EXPECT_TRUE(SameFields(copy, record));
    copy.shared->depth = 5;
    copy.list[0]->depth = 6;
    EXPECT_EQ(record.shared->depth, 0);
    EXPECT_EQ(record.list[0]->depth, 0);
    EXPECT_FALSE(SameFields(copy, record));
}

TEST(Base, OrderedMapKeepsItsOrderAndItsReferencesValid) {
    OrderedMap<std::string, int> map{{"z", 1}, {"a", 2}};
    int& z = map["z"];
    for (int i = 0; i < 100; ++i) map["k" + std::to_string(i)] = i;
    z = 9;
    EXPECT_EQ(map.begin()->second, 9);
    map.erase(std::string("a"));
    OrderedMap<std::string, int> copy = map;
    copy["z"] = 1;
    EXPECT_EQ(map.at("z"), 9);
    EXPECT_EQ(std::next(copy.begin())->first, "k0");
    EXPECT_EQ(copy.Find("a"), nullptr);
}

struct Left {
    virtual ~Left() = default;
    int left = 1;
};
struct Right {
    virtual ~Right() = default;
    int right = 2;
};
struct Both : Left, Right {};

TEST(Base, APtrToASecondBaseClassHasTheRightAddress) {
    Ptr<Right> right = Make<Both>();
    EXPECT_EQ(right->right, 2);
    Ptr<Left> left = right.As<Left>();
    EXPECT_EQ(left->left, 1);
    EXPECT_EQ(right.As<Both>(), left);
    EXPECT_FALSE(Ptr<Left>(Make<Left>()).As<Both>());
    std::weak_ptr<const void> last = left.Owner();
    left = nullptr, right = nullptr;
    EXPECT_TRUE(last.expired());
}

TEST(Base, SortingKeepsTheOrderOfEqualElements) {
    for (std::uint32_t seed = 0; seed < 50; ++seed) {
        std::vector<std::pair<int, std::unique_ptr<std::uint32_t>>> list;
        for (std::uint32_t i = 0; i < seed; ++i)
            list.emplace_back((i * 7919 + seed) % 5, std::make_unique<std::uint32_t>(i));
        StableSort(list, std::greater(), [](auto& one) { return one.first; });
        for (std::size_t i = 1; i < list.size(); ++i) {
            EXPECT_GE(list[i - 1].first, list[i].first);
            if (list[i - 1].first == list[i].first) {
                EXPECT_LT(*list[i - 1].second, *list[i].second);
            }
        }
    }
}

}  // namespace
