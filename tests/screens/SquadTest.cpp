#include "InMenu.h"
#include "characters/CharacterDetails.h"
#include "characters/PlayerInventory.h"
#include "economy/PlayerWallet.h"
#include "economy/UpgradeMaterials.h"
#include "engine/base/Text.h"
#include "save/PlayerData.h"
#include "screens/squad/SquadUpgrade.h"

namespace {

class Squad : public InMenu {
protected:
    static PlayerData& Player() { return *PlayerData::Instance; }
    static Ptr<CharacterDetails> Best() { return Player().GetTopCharacters(1)[0]; }  // the first in the list
    static std::size_t Materials() { return Player().m_PlayerInventory->GetOwnedLevelUpMaterial().size(); }
    void GiveMaterial() {
        Player().m_PlayerInventory->AddLevelUpMaterial(eTierType::TIER_2, eCharacterColors::TRANSPERENT);
    }
    bool OpenBest() {
        if (!Press("PanelMenuNavigation", "Nav_1") || !ShownWithin("PanelMenuSquadInfoSelect", 5)) return false;
        engine::RunFrames(30);  // while it comes in, touches mean nothing
        bool open =
            Press("PanelMenuSquadInfoSelectObject", "OnButton_Select") && ShownWithin("PanelMenuSquadInfoDetails", 5);
        engine::RunFrames(30);
        return open;
    }
    bool Upgrade() {  // and waits until all has been told
        return Press("PanelMenuSquadInfoDetails", "OnButton_Upgrade") && ShownWithin("PanelMenuSquadInfoLevelUp", 5) &&
               RunUntil([this] { return ui.CanPress("PanelMenuSquadInfoDetails", "OnButton_Moves"); }, 15);
    }
};

}  // namespace

TEST_F(Squad, ARobotGainsLevelsForCashAndMaterialAndKeepsThem) {
    ASSERT_TRUE(Start());
    Player().m_wallet->AttemptCredit(eCurrency::Cash, 1000);
    std::size_t materials = Materials();
    GiveMaterial();
    ASSERT_TRUE(OpenBest());
    auto robot = Best();
    std::int64_t cash = Player().m_wallet->Cash();
    int level = robot->m_currentLevel;
    float health = robot->m_Health, rating = robot->m_CharRating;

    ASSERT_TRUE(Press("PanelMenuSquadInfoUpgradeObject", "OnButton_Select"));
    std::int64_t price = ParseInt(ui.Text("PanelMenuSquadInfoDetails", "labelCost"));
    EXPECT_GT(price, 0);
    ASSERT_TRUE(Upgrade());
    EXPECT_EQ(Player().m_wallet->Cash(), cash - price);
    EXPECT_EQ(Materials(), materials);
    EXPECT_GT(robot->m_currentLevel, level);
    EXPECT_GT(robot->m_Health, health);
    EXPECT_GT(robot->m_CharRating, rating);

    level = robot->m_currentLevel, health = robot->m_Health;
    ASSERT_TRUE(StartAgain());
    EXPECT_EQ(Player().m_wallet->Cash(), cash - price);
    EXPECT_EQ(Materials(), materials);
    EXPECT_EQ(Best()->m_currentLevel, level);
    EXPECT_EQ(Best()->m_Health, health);
}
