#include "Test.h"
#include "analytics/RewardTexts.h"
#include "core/CharacterTypes.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "platform/manager/QVPluginsCPPManager.h"
#include "player/items/RewardItem.h"

using I = eItemCategory;

TEST(RewardTexts, NameTheRewardAndItsAmount) {
    struct Row {
        RewardItem item;
        const char *text, *full;
    };
    const int star = Number(eRarity::STAR_2), combat = Number(eCharacterColors::COMBAT);
    const Row rows[] = {
        {{I::CURRENCY, 0, -1, 250}, "Gold|250", "Gold||250"},
        {{I::CURRENCY, 2, -1, 250}, "|250", "||250"},
        {{I::SKILL_MATERIAL_STYLE, star, combat, 3},
         "SKILL_MATERIAL_STYLE|STAR_2|COMBAT|3",
         "SKILL_MATERIAL_STYLE_STAR_2|SKILL_MATERIAL_STYLE_COMBAT|3"},
        {{I::CHAR_RANKUP_MATERIAL, 2, 0, 5}, "BASIC|TIER_2|5", "BASIC|TIER_2|5"},
        {{I::GACHA, 99999, 0, 1}, "99999|1", "99999||1"},
        {{I::AUTO_WIN_TICKET, 0, 0, 2}, "EASY|2", "EASY||2"},
        {{I::ALLIANCE_HEAL_REVIVE_KIT, 99, 0, 4}, "99|4", "ALLIANCE_HEAL_REVIVE_KIT"},
        {{I::GACHA_SHARED_KEYS, 99, 0, 4}, "99|4", "GACHA_SHARED_KEYS"},
        {{I::CHAR_OUTFIT, 1, 0, 1}, "CHAR_OUTFIT", "CHAR_OUTFIT"},
        {{I::ITEM_BUNDLE, 1, 0, 1}, "ITEM_BUNDLE", "ITEM_BUNDLE"},
    };
    for (const Row& row : rows) {
        EXPECT_EQ(QVA::GetItemNameQty(row.item), row.text);
        EXPECT_EQ(QVA::GetItemNameQtyFull(row.item), row.full);
    }
}

// The game sends no report if the text is empty.
TEST(RewardTexts, AreEmptyIfNoRewardBelongsIntoTheReport) {
    const RewardItem money{I::CURRENCY, 1, -1, 250}, kit{I::HEAL_REVIVE_KIT, 0, -1, 1},
        material{I::CHAR_LEVELUP_MATERIAL, 1, 0, 2}, part{I::CHAR_RANKUP_MATERIAL, 2, 0, 5};
    EXPECT_EQ(QVA::GetParamList_RewardOthers({money, material, part}), "");
    EXPECT_EQ(QVA::GetParamList_RewardLvlUp({money, kit, part}), "");
    EXPECT_EQ(QVA::GetParamList_RewardRankUp({money, kit, material}), "");
}

// Reports about a purchase name its bonus by category and up to two names.
TEST(RewardTexts, NameItemsInsteadOfTheirNumbers) {
    struct Row {
        I kind;
        int one, two;
        const char *first, *second;
    };
    const Row rows[] = {
        {I::CURRENCY, 0, 0, "gold", ""},
        {I::CHAR_LEVELUP_MATERIAL, 2, Number(eCharacterColors::COMBAT), "tier_2", "combat"},
        {I::ENERGY_REFILLS, 0, 1, "energy_refills_units", ""},
        {I::ITEM_BUNDLE, 0, 0, "karvanth_2star", ""},
        {I::GACHA_SHARED_KEYS, 0, 0, "", ""},
        {I::SEASON_PASS, 0, 0, "", ""},
    };
    for (const Row& row : rows) {
        EXPECT_EQ(QVA::GetSubTypeName(1, row.kind, row.one, row.two), row.first);
        EXPECT_EQ(QVA::GetSubTypeName(2, row.kind, row.one, row.two), row.second);
    }
}

TEST(RewardTexts, EachSumOfMoneyGetsItsOwnReport) {
    std::string told;
    struct : engine::Tracked {
    } ear;
    QVPluginsCPPManager::OnAnalyticsEvent.Add(&ear, [&](const QVPluginsCPPManager::AnalyticsEvent& event) {
        told += event.eventName + event.subEvent + event.currencyName + " ";
    });
    const RewardItem gold{I::CURRENCY, 0, -1, 100}, real{I::CURRENCY, 4, -1, 1}, respect{I::CURRENCY, 5, -1, 9},
        box{I::GACHA, 1, 0, 1};
    auto tell = [&](const QVA::Rewards& rewards, QVA::Purses purses) {
        told.clear();
        QVA::SendForMoney("E", QVA::Places({{1, 7}}, 2), rewards, purses, "None");
        return told;
    };
    EXPECT_EQ(tell({box, gold, real}, QVA::Purses::All), "E;7Source0 E;7Source4 ");
    EXPECT_EQ(tell({real}, QVA::Purses::All), "None;7 ");
    EXPECT_EQ(tell({respect, gold}, QVA::Purses::GoldAndCash), "E;7Source0 ");
    EXPECT_EQ(tell({respect}, QVA::Purses::GoldAndCash), "None;7 ");
}
