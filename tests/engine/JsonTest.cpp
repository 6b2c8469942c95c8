#include "engine/base/Json.h"

#include <glm/vec3.hpp>

#include <cmath>
#include <cstring>
#include <random>

#include "Test.h"

namespace {

ENUM(eMetal, NONE = -1, IRON, GOLD = 4)

struct Part {
    std::string Name = "arm";
    float Weight = 1.5f;
    FIELDS(Name, Weight)
};
struct Machine {
    int Power = 10;
    std::int64_t Serial = 0;
    eMetal Metal = eMetal::IRON;
    Ptr<Part> Head = Make<Part>();
    std::vector<Part> Parts;
    OrderedMap<eMetal, int> Prices;
    std::map<int, std::string> Notes;
    std::optional<double> Speed;
    glm::vec3 Place{1, 2, 3};
    Json Extra;
    std::array<int, 2> Pair{7, 8};
    FIELDS(Power, Serial, Metal, Head, Parts, Prices, Notes, Speed, Place, Extra, Pair)
};

TEST(JsonTest, ARecordIsUnchangedAfterWritingAndReading) {
    Machine a;
    a.Serial = 9007199254740993;  // too precise for a double
    a.Metal = eMetal::GOLD;
    a.Parts = {{"leg \"left\"\n\x01", 0.1f}, {"Ärm", -2}};
    a.Prices = {{eMetal::GOLD, 5}, {eMetal::IRON, 1}};
    a.Notes = {{-3, "x"}};
    a.Speed = 0.1 + 0.2;
    a.Extra = *Json::Parse(R"({"z": [1, 2.0, null], "a": {}})");
    for (JsonForm form : {JsonForm::Compact, JsonForm::Readable}) {
        auto b = FromJson<Machine>(PrintJson(a, form));
        ASSERT_TRUE(b) << b.Error();
        EXPECT_TRUE(SameFields(a, *b)) << PrintJson(*b);
        EXPECT_TRUE(SameFields(a, *FromJson<Machine>(ToJson(a))));
    }
    EXPECT_EQ(a.Extra.Print(), R"({"z":[1,2.0,null],"a":{}})");
}

TEST(JsonTest, ReadingOverwritesOnlyFieldsWithASuitableValue) {
    Machine machine;
    Ptr<Part> shared = machine.Head;
    auto result = ReadJson(
        R"({"Metal": "GOLD", "unknown": [{}], "Power": "a lot", "Head": {"Weight": "2.5"}, "Serial": 3})", machine);
    ASSERT_FALSE(result);
    EXPECT_EQ(result.Error(), "Power: a whole number was expected, not a text \"a lot\"");
    EXPECT_EQ(machine.Power, 10);
    EXPECT_EQ(machine.Metal, eMetal::GOLD);
    EXPECT_EQ(machine.Serial, 3);
    EXPECT_EQ(machine.Head->Name, "arm");
    EXPECT_EQ(machine.Head->Weight, 2.5f);
    EXPECT_EQ(shared->Weight, 1.5f) << "another owner's record was changed";
    EXPECT_EQ(ReadJson(R"({"Parts": [{}, {"Name": []}]})", machine).Error(),
              "Parts[1].Name: a text was expected, not a list");
}

TEST(JsonTest, BrokenTextsFailAndTheErrorNamesTheLine) {
    EXPECT_EQ(Json::Parse("{\n\"a\": 1,\n\"b\": x}").Error().substr(0, 7), "line 3:");
    for (const char* broken : {"", "{", "[1,2", "{\"a\":1}}", "nul", "\"\xff\"", "{\"a\" 1}", "1 2"})
        EXPECT_FALSE(Json::Parse(broken)) << broken;
    EXPECT_FALSE(Json::Parse(std::string(100000, '[')));
}

TEST(JsonTest, ATextWithInvalidBytesCanStillBePrintedAndRead) {
    std::string broken =
        "Rus\xff"
        "ty \xc3(\x01\"";
    auto read = Json::Parse(Json::Object({{broken, broken}}).Print());
    ASSERT_TRUE(read) << read.Error();
    EXPECT_EQ(read->Members()[0].second.Text(), "Rus\uFFFDty \uFFFD(\x01\"");
}

TEST(JsonTest, NumbersAreReadExactly) {
    std::mt19937_64 random(5);
    for (int i = 0; i < 20000; ++i) {
        std::uint64_t bits = random();
        double value;
        std::memcpy(&value, &bits, sizeof value);
        if (!std::isfinite(value)) continue;
        auto back = Json::Parse(PrintJson(value));
        ASSERT_TRUE(back);
        ASSERT_EQ(back->Double(), value);
    }
    EXPECT_EQ(Json::Parse("9223372036854775807")->Long(), INT64_MAX);
    EXPECT_EQ(Json::Parse("9223372036854775808")->Double(), 9223372036854775808.0);
    EXPECT_EQ(Json::Parse("[-0.0, 1e3]")->Print(), "[-0.0,1000.0]");
}

}  // namespace
