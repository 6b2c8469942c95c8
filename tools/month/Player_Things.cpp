#include "core/BoostTypes.h"
#include "core/ItemCategory.h"
#include "month/Player.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/QuestCallbackManager.h"
#include "player/SquadUpgrade.h"
#include "player/items/Boosts.h"
#include "player/items/HealReviveKits.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInventory.h"
#include "player/items/UpgradeMaterials.h"

using I = eItemCategory;

void Player::UseRefills(ModeSpecificEnergy& energy, int needed) {
    for (int type : {0, 1}) {
        Thing thing(I::ENERGY_REFILLS, type, Number(energy.m_eModeType));
        while (energy.m_EnergyLevel < needed && hands_->Items().Use(thing, 1))
            energy.SetEnergyLevel(energy.EnergyLevel() +
                                  (type ? energy.m_MaxEnergyLevel : ItemFamily::Unit(thing).Value));
    }
}

void Player::UseRest() {
    ItemInventory& items = hands_->Items();
    PlayerData& player = *PlayerData::Instance;
    for (const auto& robot : player.GetTopCharacters(12)) {
        auto owned = player.GetOwnedCharacter(robot->m_eNames, robot->m_characterRarity);
        if (!owned) continue;
        for (eCharacterColors color : {robot->m_characterColors, eCharacterColors::TRANSPERENT}) {
            Thing thing(I::OVERDRIVE_MATERIAL, robot->m_characterRarity, color);
            while (items.Count(thing) > 0) {
                int before = owned->m_character->AppliedODMats();
                owned->ApplyOverDriveMatOnOwnedChar(ItemFamily::Find(thing).As<OverDriveMaterial>());
                if (owned->m_character->AppliedODMats() == before) break;
                items.Take(thing);
            }
        }
        for (I chips : {I::SKILL_MATERIAL_SMASH, I::SKILL_MATERIAL_STYLE, I::SKILL_MATERIAL_STEAL}) {
            Thing thing(chips, robot->m_characterRarity, robot->m_characterColors);
            while (items.Count(thing) > 0 && owned->ApplySkillMatOnOwnedChar(thing)) items.Take(thing);
        }
    }
    auto held = items.Things();
    for (const auto& [thing, count] : held) {
        if (thing.category != I::BOOSTS || count < 1) continue;
        auto boost = BoostCollection::GetBoostByKey(eBoostID(thing.a));
        if (!boost ||
            !items.GetActiveBoostsOfTypes(ItemInventory::GetBoostTypesOverridden(boost->m_eBoostType)).empty())
            continue;
        if (Ptr<TimedBoost> now = items.Equip(thing)) {
            now->Activate();
            player.m_PlayerInventory->AddBoostToActiveCollection(now);
            QuestCallbackManager::Instance().m_OnUseItem(I::BOOSTS, 1);
        }
    }
}

void Player::Waste() {
    PlayerData& player = *PlayerData::Instance;
    auto robots = player.GetOwnedCharacters();
    chance_.Shuffle(robots);
    for (const auto& owned : robots) {
        auto& robot = owned->m_character;
        int cost = robot->CurrentRank()->m_rankUpCost;
        if (SquadUpgrade::HasParts(*robot) && hands_->Purse().Cash() >= cost && SquadUpgrade::NextRank(*robot))
            hands_->Purse().AttemptDebit(eCurrency::Cash, cost, "RANK"), ++hands_->ranks;
        for (const auto& unit : player.m_PlayerInventory->GetOwnedLevelUpMaterial()) {
            if (robot->m_currentLevel == robot->CurrentRank()->MaxLevel()) break;
            if (!Collector::Suits(*unit, *robot)) continue;
            int price = GameVariables::Instance().GetCharacterUpgradeCost(unit->m_tier, unit->m_xp,
                                                                          unit->m_color == robot->m_characterColors);
            if (!hands_->Purse().isValidAmount(eCurrency::Cash, price)) break;
            hands_->Purse().AttemptDebit(eCurrency::Cash, price, "LEVEL");
            SquadUpgrade::NextLevels(*robot, unit->GetXP(robot->m_characterColors));
            player.m_PlayerInventory->Use(unit->Unit());
        }
    }
    if (!hands_->store) return;
    std::vector<Ptr<StoreDataItem>> goods;
    hands_->store->ForEachItem([&](const Ptr<StoreDataItem>& item) {
        auto type = item->GetItemCost().Type;
        if (item->GetItemValid() && (type == eCurrency::Gold || type == eCurrency::Cash)) goods.push_back(item);
    });
    for (int i = 0; i < 6 && !goods.empty(); ++i) hands_->Buy(chance_.Pick(goods));
    hands_->OpenCases();
    player.CalculateTopCharactersAverage();
}
