#include <algorithm>
#include <random>
#include <set>

#include "Test.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/SquadUpgrade.h"
#include "player/TeamSystem.h"
#include "player/items/ItemInventory.h"
#include "player/items/PlayerWallet.h"
#include "player/items/XpLevels.h"
#include "progression/PlayerProgressionData.h"
#include "robots/CharMasterCollection.h"
#include "save/PlayerSaveData.h"
#include "save/SaveFile.h"

using engine::Json;

namespace {

// A run of the game: a player with the save that is on the disk.
struct Session {
    PlayerData player;
    PlayerProgressionData progress;
    PlayerSaveData save;
    Session() {
        player.InitialiazeTeamSystem();
        player.m_wallet->Initialize();
        save.Load();
        player.Initialiaze();
    }
    std::string Save() {
        save.SetDirty(PlayerSaveData::ALL, true);
        return Saved();
    }
    static SaveFile File() { return SaveFile(Files::DataFolder() + "/player.save"); }
    static std::string Saved() { return *File().Read(); }
    static void Write(const Json& data) {
        File().Write([text = data.Print()] { return text; });
        PlayerSaveData::Flush();
    }
};

class PlayerSave : public testing::Test {
protected:
    PlayerSave() {
        GameClock::SetTest(1000000);
        PlayerSaveData::Flush();
        for (const std::string& file : Files::List(Files::DataFolder()))
            if (file.starts_with("player.save")) Files::Remove(Files::DataFolder() + "/" + file);
    }
    ~PlayerSave() override { GameClock::SetTest(0); }
};

void MakeRich(PlayerData& player) {
    for (const auto& robot : CharMasterCollection::Instance().m_CharCollection)
        player.AddedCharactersToOwnedList(robot->m_eNames, robot->m_characterRarity, 2);
    int index = 0;
    for (const auto& [key, owned] : player.m_ownedCharacters) {
        SquadUpgrade::NextLevels(*owned->m_character, 100 * ++index);
        if (index % 7 == 0) owned->StartPVPCoolDown();
    }
    for (int i = 0; i < 400; ++i)
        for (int tier = 1; tier <= 5; ++tier)
            player.m_PlayerInventory->Add({eItemCategory::CHAR_LEVELUP_MATERIAL, tier, i % 7});
    player.m_wallet->AttemptCredit(eCurrency::Gold, 12345);
    player.m_XpLevels->AddXp(50000);
    player.m_PlayerModeEnergy->UpdateEnergyLevel();
    player.m_lastIapItem = "a^b#c;d|e~f%";
    player.m_teamSystem->m_storyModeTeam.SetCharacterForSlot(player.GetTopCharacters(1)[0], 0);
}

}  // namespace

TEST_F(PlayerSave, SavingALoadedSaveGivesTheSameBytes) {
    for (bool rich : {false, true}) {
        SCOPED_TRACE(rich ? "a player with everything" : "a new player");
        std::string first, second;
        {
            Session session;
            if (rich) MakeRich(session.player);
            first = session.Save();
        }
        Session session;
        second = session.Save();
        auto differ = std::ranges::mismatch(first, second).in1;
        EXPECT_EQ(std::string(differ, std::min(differ + 60, first.end())), "") << first.size() << ", " << second.size();
        if (!rich) continue;
        EXPECT_EQ(session.player.m_ownedCharacters.size(), CharMasterCollection::Instance().m_CharCollection.size());
        EXPECT_EQ(session.player.m_lastIapItem, "a^b#c;d|e~f%");
        EXPECT_GE(session.player.m_wallet->Gold(), 12345);
        EXPECT_EQ(session.player.m_teamSystem->m_storyModeTeam.GetNonEmptySlotCount(), 1);
    }
}

TEST_F(PlayerSave, AnUnreadableSectionOfASaveIsKeptAndHarmsNoOther) {
    {
        Session session;
        session.player.AddedCharactersToOwnedList(eCharacterNames::Zada, eRarity::STAR_1, 1);
        session.Save();
    }
    Json data = *Json::Parse(Session::Saved());
    data.Set("Wallet", Json::List({Json(1), Json(2)}));
    data.Set("FromTheFuture", "kept");
    Session::Write(data);

    ExpectError("Wallet");
    Session session;
    EXPECT_TRUE(session.player.IsCharacterOwned(eCharacterNames::Zada, eRarity::STAR_1));
    Json again = *Json::Parse(session.Save());
    EXPECT_EQ(again["Wallet"], data["Wallet"]);
    EXPECT_EQ(again["FromTheFuture"].Text(), "kept");
    session.save.SetDirty(PlayerSaveData::WALLET, true);
    EXPECT_TRUE((*Json::Parse(Session::Saved()))["Wallet"].IsText());
}

TEST_F(PlayerSave, AnInvalidSaveIsReplacedByThePreviousOne) {
    {
        Session session;
        session.player.AddedCharactersToOwnedList(eCharacterNames::Hopsy, eRarity::STAR_2, 1);
        session.Save();
    }
    Session::File().Write([] { return std::string("{\"Wallet\": "); });
    ExpectError("kept as");
    Session session;
    EXPECT_TRUE(session.player.IsCharacterOwned(eCharacterNames::Hopsy, eRarity::STAR_2));
}

TEST_F(PlayerSave, OnlySectionsOfASaveThatAreMarkedAsChangedAreWrittenAgain) {
    Session session;
    session.Save();
    Json before = *Json::Parse(Session::Saved());
    session.player.m_XpLevels->m_CurrentXp = 77;  // a change that isn't marked dirty
    session.player.m_wallet->m_Currencies[eCurrency::Gold] += 5;
    session.save.SetDirty(PlayerSaveData::WALLET);
    EXPECT_EQ(*Json::Parse(Session::Saved()), before);
    session.save.LateUpdate();
    Json after = *Json::Parse(Session::Saved());
    // The saved profile contains the amount of gold, too.
    const std::set<std::string> changed = {"Wallet", "profile", "syncInfo"};
    for (const auto& [key, value] : after.Members()) EXPECT_EQ(value == before[key], !changed.contains(key)) << key;
}

TEST_F(PlayerSave, RobotsOfANewerVersionStayInTheSave) {
    {
        Session session;
        session.Save();
    }
    Json data = *Json::Parse(Session::Saved());
    data.Set("MyCharacters", "Zada|STAR_1|2|0|0|0|1|0|0|0|0|0|-1|1|0;NewRobot9|STAR_7|1|0;Zada|STAR_1|1;||;x");
    Session::Write(data);
    Session session;
    EXPECT_EQ(session.player.m_ownedCharacters.size(), 1);
    EXPECT_NE(session.Save().find("NewRobot9|STAR_7|1|0"), std::string::npos);
}

// Spoils a save like somebody who tries to break the game: cut texts, wrong signs and huge numbers.
TEST_F(PlayerSave, ARandomlyDamagedSaveCanBeLoaded) {
    {
        Session session;
        MakeRich(session.player);
        session.Save();
    }
    const Json good = *Json::Parse(Session::Saved());
    std::mt19937 chance(11);
    const std::string signs = "^#~;|,_&%-.9876543210ABCxyz\"{}[]";
    AllowErrors("reading ");
    int rounds = std::getenv("TEST_LONG") ? 3000 : 60;
    for (int round = 0; round < rounds; ++round) {
        Json bad = good;
        for (auto& [key, value] : bad.ChangeMembers()) {
            if (!value.IsText() || value.Text().empty()) continue;
            std::string text = value.Text().substr(0, 3000);
            for (int i = 0; i < 20; ++i) text[chance() % text.size()] = signs[chance() % signs.size()];
            if (round % 3 == 0) text.resize(chance() % text.size());
            if (round % 5 == 0) text.insert(chance() % (text.size() + 1), "99999999999999999999999");
            value = text;
        }
        Session::Write(bad);
        Session session;
        session.player.GetTotalRating();
        for (const auto& [key, owned] : session.player.m_ownedCharacters) ASSERT_GT(owned->m_character->m_Health, 0);
        session.Save();
    }
}
