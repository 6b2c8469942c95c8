#include "Test.h"
#include "core/CharacterTypes.h"
#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "player/PlayerData.h"
#include "player/offers/OfferSaveData.h"
#include "player/offers/OfferWarehouse.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeNode.h"
#include "progression/NodeFight.h"
#include "progression/OpponentData.h"
#include "progression/events/AllianceRivalData.h"
#include "progression/versus/PvPRivalProgressionData.h"
#include "progression/versus/SquadIncome.h"

namespace {

// Reads and writes a saved text again. Most fields in these texts have a value of their own, so mixed-up fields show.
template <class Record>
std::string Again(const std::string& text, Record record = {}) {
    record.Load(text);
    return record.Pack();
}

TEST(SavedTexts, ARobotKeepsAllOfItsFields) {
    PlayerData player;
    for (const std::string robot : {"Zada|STAR_3|3|2|9|345|11|4|5|6|7|5|1800000000|0.5|2|8|0.25|0.75|0.125|",
                                    "Tavro|STAR_1|1|1|1|0|0|0|0|0|0|0|-1|1|0|0|1|1|1|"}) {
        player.LoadCharacters(robot);
        EXPECT_EQ(player.PackCharacters(), robot);
    }
    player.LoadCharacters("Zada|STAR_3|2;Nobody|STAR_3|2|1;Tavro|STAR_1|1|1|1|x|x|-5|9999999|0|0|0|x|x");
    EXPECT_EQ(player.PackCharacters(),
              "Zada|STAR_3|2|0|0|0|1|0|0|0|0|0|-1|1|0|0|1|1|1|;Tavro|STAR_1|1|1|1|0|50|0|1000000|0|0|0|-1|1|0|0|1|1|1|;"
              "Nobody|STAR_3|2|1")
        << "older saves have fewer fields, and newer ones unknown robots";
}

TEST(SavedTexts, ADuelOfAlliancesKeepsAllOfItsFields) {
    const std::string text = "7^1^3^The Rivals^clan-9^group-4^SignBolt^OPEN^250^2^";
    AllianceRivalData duel;
    duel.Load(text);
    EXPECT_EQ(duel.Pack("7", true), text);
    EXPECT_EQ(duel.RivalName(), "The Rivals");
    EXPECT_EQ(duel.FightBonus(), 2);
}

TEST(SavedTexts, OffersKeepAllOfTheirFields) {
    int first = OfferWarehouse::Instance().m_IngameOfferCollection->m_IngameOfferItemList.at(0)->m_OfferId;
    int second = OfferWarehouse::Instance().m_IngameOfferCollection->m_IngameOfferItemList.at(1)->m_OfferId;
    auto text = [&](int shown) {
        return fmt::format(
            "{}|1700000000|12|{}|1|0|4|9|"
            "31;"
            "{}|1700000500|13|{}|0|1|5|8|"
            "31;32;1699999000"
            "32;",
            first, shown, second, shown);
    };
    EXPECT_EQ(Again<OfferSaveData>(text(3)), text(0)) << "the number of times shown must not outlive the session";
}

TEST(SavedTexts, DefendersKeepTheirEarnings) {
    const std::string coins = "1700003700c;12.5c;600c;1699990000c;1700000100c;2c;pvpSquadDatac;";
    const std::string text = "1700001000b;0b;1699990000b;2b;pvpSquadDatab;" + coins + "b;";
    EXPECT_EQ(Again<SquadIncome>(text), text);
}

TEST(SavedTexts, ARunAgainstARivalKeepsAllOfItsFields) {
    auto robot = Make<OpponentData>();
    robot->Replace(eCharacterNames::Zada, eRarity::STAR_3);
    EpisodeData place;
    place.GetDifficulty(0).Nodes.push_back(Make<EpisodeNode>());
    place.GetDifficulty(0).Nodes[0]->m_nodeType = eNodeType::FIGHT_REWARD;
    place.GetDifficulty(0).Nodes[0]->m_nodeFightList[0]->m_opponentList = {robot};
    const std::string map = place.Pack(), income = SquadIncome().Pack();
    std::vector<std::string> fields = {"1",  "0", map, "",  "Ann", income, "user-5", "777", "session-8", "Bolts",
                                       "23", "1", "9", "4", "31",  "17",   "450",    "5",   ""};
    PvPRivalProgressionData run;
    run.Load(engine::Join(fields, "a;"));
    std::vector<std::string> again = Split(run.Pack(), "a;");
    ASSERT_EQ(again.size(), fields.size());
    fields[2] = again[2], fields[3] = again[3];  // the map and the progress in it have formats of their own
    EXPECT_EQ(again, fields);
}

}  // namespace
