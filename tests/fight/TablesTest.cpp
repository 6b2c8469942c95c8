#include "Test.h"
#include "engine/base/Json.h"
#include "fight/ai/tables/MatrixContainer.h"
#include "fight/ai/tables/ModelContainer.h"
#include "fight/ai/tables/VsCharWeightMatrix.h"

namespace {
ENUM(eTestMove, TAP, HOLD, SWIPE)
using Texts = std::vector<std::string>;
}  // namespace

TEST(Tables, AWeightTableIsFoundByNameAndGrowsFromAnother) {
    auto weights = MatrixContainer::Open("29_VS_Revamp/VS_CHAR_WEIGHTS");
    ASSERT_TRUE(weights);
    EXPECT_EQ("VS_CHAR_WEIGHTS", weights->name);
    EXPECT_EQ("1", std::get<std::string>(weights->At("STAR_1", "0")));
    EXPECT_THROW(weights->At("STAR_1", "99"), std::out_of_range);

    Matrix table;
    table.AddColumn("0", Texts{});
    table.AddColumn("none", Texts{});
    table.AddRows(*weights, [](const std::string& name) { return name.starts_with("STAR_"); });
    EXPECT_EQ(6u, table.rows.size());
    EXPECT_EQ((Texts{"2", "0"}), table.GetRow("STAR_2"));
    table.AddColumn("1", *weights);
    EXPECT_EQ(weights->GetRow("STAR_3")[1], table.GetRow("STAR_3")[2]);
    table.Set("STAR_3", "none", 37.5f);
    EXPECT_EQ((Texts{"0", "0", "37.5", "0", "0", "0"}), table.GetColumn("none"));
    table.DeleteRow("STAR_1");  // the first stays
    table.DeleteRow("STAR_2");
    table.DeleteColumn("none");
    EXPECT_EQ(10u, table.Count());

    Matrix numbers("Int32");  // weights are texts, whatever the table says of them
    numbers.AddColumn("weight", Texts{});
    numbers.AddRow("a", Texts{"7.5"});
    EXPECT_EQ("7.5", std::get<std::string>(numbers.At("a", "weight")));

    table.title = "kept";
    ASSERT_TRUE(ReadJson(R"({"rows": ["a"]})", table));
    EXPECT_EQ("kept", table.title);
}

TEST(Tables, RecordsAreReadByFieldAndEnumerationsByName) {
    RegisterTableEnum("eTestMove", EnumTableOf(eTestMove{}));
    ModelContainer moves;
    moves.columns = {{"title", "String"}, {"damage", "Int32"}, {"kind:Enum.eTestMove", "String"}};
    moves.rows = {Row(Texts{"jab", "7", "TAP"}), Row(Texts{"hook", "x", "SWIPE"})};
    EXPECT_EQ("hook", std::get<std::string>(moves.At(1, "Title")));
    EXPECT_EQ(0, std::get<int>(moves.At(1, "damage")));
    EXPECT_EQ(TableValue(), moves.At(0, "weight"));

    ModelWrapper::RefineColumnsType(moves);
    EXPECT_EQ("Enum:eTestMove", moves.columns[2].typeString);
    EXPECT_EQ("2", moves.rows[1].cells[2]);
    EXPECT_EQ(R"({"title":"jab","damage":7,"kind":"0"})", moves.RecordText(0));

    ModelWrapper sheet(moves.columns, moves.rows);
    sheet.ReplaceWithEnumNames();
    EXPECT_EQ("kind:Enum.eTestMove", sheet.columns[2].title);
    EXPECT_EQ("SWIPE", sheet.rows[1].cells[2]);
    sheet.rows.push_back(Row(Texts{"turbo", "9", "HOLD"}));
    EXPECT_EQ(Texts{}, sheet.Refine(moves));
    EXPECT_EQ((Texts{"turbo", "9", "1"}), moves.rows.at(2).cells);
}

TEST(Tables, AVersusTargetIsThatOfTheHighestStreakReached) {
    std::vector<float> ratings = {1.5f, 2.5f, 3.5f};
    for (auto [streak, target] : {std::pair{0, 0.0f}, {1, 1.5f}, {2, 1.5f}, {5, 2.5f}, {7, 3.5f}})
        EXPECT_EQ(target, VsCharWeightMatrix::TargetFor(streak, {1, 3, 6}, ratings)) << streak;
}
