#include "player/SquadUpgrade.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/ItemCategory.h"
#include "core/SaveChanges.h"
#include "player/AchievementEvents.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/QuestCallbackManager.h"
#include "player/items/EconomyEvents.h"
#include "player/items/PlayerWallet.h"
#include "player/items/UpgradeMaterials.h"
#include "robots/CharacterDetails.h"

namespace {

Thing MaterialOf(const CharacterRankUp& need, eCharacterColors robotClass) {
    return {eItemCategory::CHAR_RANKUP_MATERIAL, need.m_tier, need.MaterialFor(robotClass)};
}

}  // namespace

bool SquadUpgrade::HasParts(const CharacterDetails& robot) {
    return PlayerData::Instance && robot.IsRankUpAvailable() && robot.CurrentRank() &&
           std::ranges::all_of(robot.CurrentRank()->m_rankUpReq, [&](auto& need) {
               return PlayerInventory::Instance->Count(MaterialOf(need, robot.m_characterColors)) >= need.m_quantity;
           });
}

bool SquadUpgrade::NextRank(CharacterDetails& robot) {
    if (!HasParts(robot)) return false;
    for (const CharacterRankUp& need : robot.CurrentRank()->m_rankUpReq)
        PlayerInventory::Instance->Use(MaterialOf(need, robot.m_characterColors), need.m_quantity);
    robot.BeginRank();
    PlayerData::Instance->SetTopCharacter();
    SaveChanges::ProfileChanged();
    QuestCallbackManager::Instance().m_OnRankUp(robot.m_eNames, robot.m_characterRarity, robot.m_characterColors,
                                                robot.m_ShowType, robot.m_currentRank);
    return true;
}

void SquadUpgrade::NextLevels(CharacterDetails& robot, int xp) {
    if (!robot.HasLevelsLeft()) return;
    const int before = robot.m_currentLevel;
    robot.AddExperience(xp);
    QuestCallbackManager::Instance().m_OnLevelUpFromTo(robot.m_eNames, robot.m_characterRarity, robot.m_characterColors,
                                                       robot.m_ShowType, before, robot.m_currentLevel);
    if (PlayerData* player = PlayerData::Instance) player->SetTopCharacter();
}

int SquadUpgrade::Experience() const {
    int sum = 0;
    for (auto& unit : materials) sum += unit->GetXP(robot->m_characterColors);
    return sum;
}

std::string SquadUpgrade::Sink() const {
    bool levels = !materials.empty();
    return fmt::format(
        "{}_{}{}{}", NameOf(robot->m_eNames), NameOf(robot->m_characterRarity), levels ? "_LevelUp_" : "_RankUp_",
        (levels ? robot->ProjectedUpgradeLevel(Experience()).level : robot->ProjectedUpgradeRank().rank) + 1);
}

OrderedMap<std::string, std::int64_t> SquadUpgrade::Spent() const {
    OrderedMap<std::string, std::int64_t> spent;
    for (auto& unit : materials) --spent[unit->Unit().ProductId()];
    if (materials.empty())
        for (auto& need : robot->CurrentRank()->m_rankUpReq)
            spent[ItemInfo(eItemCategory::CHAR_RANKUP_MATERIAL, Number(need.m_tier),
                           Number(need.MaterialFor(robot->m_characterColors)))
                      .ProductId()] = -need.m_quantity;
    return spent;
}

void SquadUpgrade::Pay(std::function<void()> done) const {
    if (!CanApply()) return;
    auto answer = [order = *this, done = std::move(done)](bool success) {
        if (!success) return;
        if (!order.CanApply()) {
            PlayerData::Instance->m_wallet->AttemptCredit(eCurrency::Cash, order.cost);
            return;
        }
        order.Apply();
        done();
    };
    PlayerData::Instance->m_wallet->AttemptDebit(eCurrency::Cash, cost, Sink(), answer, Spent());
}

bool SquadUpgrade::CanApply() const {
    const PlayerData& player = *PlayerData::Instance;
    if (player.GetOwnedCharacterDetails(robot->m_eNames, robot->m_characterRarity) != robot) return false;
    if (materials.empty()) return SquadUpgrade::HasParts(*robot);
    auto held = player.m_PlayerInventory->GetOwnedLevelUpMaterial();
    return robot->HasLevelsLeft() && std::ranges::all_of(materials, [&](auto& unit) {
               return std::ranges::count(held, unit) >= std::ranges::count(materials, unit);
           });
}

void SquadUpgrade::Apply() const {
    PlayerData& player = *PlayerData::Instance;
    int experience = Experience();
    if (materials.empty()) SquadUpgrade::NextRank(*robot);
    else {
        for (auto& unit : materials) player.m_PlayerInventory->Use(unit->Unit());
        SquadUpgrade::NextLevels(*robot, experience);
    }
    EconomyEvents::OnProgress(eItemCategory::MAX, 0, materials.empty() ? 1 : 0.5f);
    const LevelUpMaterial* first = materials.empty() ? nullptr : materials[0].Get();
    EconomyEvents::OnRobotUpgraded(*robot, {materials.empty(), int(materials.size()), experience, cost, first});
    AchievementEvents::m_OnCharMaxedOut(robot->m_characterRarity,
                                        player.GetFullyMaxedOutCharCount(robot->m_characterRarity));
    SaveChanges::Changed(
        SaveChanges::MY_PLAYER | SaveChanges::MY_CHARACTERS | SaveChanges::WALLET | SaveChanges::PROGRESSION, true);
}
