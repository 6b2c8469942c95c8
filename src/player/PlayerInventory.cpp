#include "player/PlayerInventory.h"

#include "config/GameSwitches.h"
#include "config/GameVariables.h"
#include "core/BoostTypes.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "engine/base/Text.h"
#include "player/items/Boosts.h"
#include "player/items/EconomyEvents.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/SeasonPass.h"
#include "player/items/StashInventory.h"
#include "player/items/StockItem.h"
#include "player/items/UpgradeMaterials.h"
#include "player/items/Warehouse.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

namespace {

std::string PackRobots(const std::vector<SquadInfo>& robots) {
    std::vector<std::string> texts;
    for (const SquadInfo& robot : robots) texts.push_back(fmt::format("{},{}", NameOf(robot.ID), NameOf(robot.Rarity)));
    return engine::Join(texts, ";");
}

std::vector<SquadInfo> ReadRobots(std::string_view text) {
    std::vector<SquadInfo> robots;
    for (const std::string& entry : Split(text, ';'))
        if (auto fields = Split(entry, ','); fields.size() == 2)
            robots.emplace_back(ParseEnum(fields[0], eCharacterNames::None), ParseEnum(fields[1], eRarity::NONE));
    return robots;
}

}  // namespace

PlayerInventory::PlayerInventory()
    : m_ItemsInventory(std::make_unique<ItemInventory>()),
      m_StashInventory(std::make_unique<StashInventory>()),
      m_OwnedSeasonPass(Make<OwnedSeasonPass>()) {}
PlayerInventory::~PlayerInventory() = default;

std::string PlayerInventory::Pack() const {
    return fmt::format("{}#{}#{}#{}", m_ItemsInventory->Pack(), m_StashInventory->Pack(),
                       PackRobots(m_ItemsInventory->m_RecievedGachaItems), m_OwnedSeasonPass->Pack());
}

void PlayerInventory::LoadData(std::string_view text) {
    std::vector<std::string> fields = Split(text, '#');
    fields.resize(4);
    m_ItemsInventory->LoadData(fields[0]);
    m_StashInventory->LoadData(fields[1]);
    int limit = GameSwitches::Now().m_stashInventoryClearLimit;
    if (int stashed = int(m_StashInventory->GetStashList().size()); stashed > limit) {
        m_StashInventory->Clear();
        EconomyEvents::OnStashCleared(stashed);
    }
    m_ItemsInventory->m_RecievedGachaItems = ReadRobots(fields[2]);
    m_OwnedSeasonPass->LoadData(fields[3]);
}

void PlayerInventory::Clear() {
    m_ItemsInventory->Clear();
    m_StashInventory->Clear();
    *m_OwnedSeasonPass = {};
}

int PlayerInventory::Count(const Thing& thing) const { return m_ItemsInventory->Count(thing); }
bool PlayerInventory::Use(const Thing& thing, int count) { return m_ItemsInventory->Use(thing, count); }

void PlayerInventory::AddBoostToActiveCollection(const Ptr<TimedBoost>& boost) {
    m_ItemsInventory->AddBoostToActiveCollection(boost);
    OnBoostsChangedEvent();
}

Ptr<BoostBase> PlayerInventory::GetActiveBoostOfType(eBoostType type) const {
    return m_ItemsInventory->GetActiveBoost(type);
}
Ptr<VersusBoostBase> PlayerInventory::GetActiveVersusBoost() const { return m_ItemsInventory->GetActiveVersusBoost(); }
std::vector<Ptr<RobotBoost>> PlayerInventory::BoostsFor(const CharacterDetails& robot) {
    std::vector<Ptr<RobotBoost>> all;
    const PlayerInventory* player = robot.IsPlayers() ? Instance : nullptr;
    if (!player) return all;
    for (const auto& running : player->m_ItemsInventory->m_ActiveBoostCollection)
        all.push_back(running.As<RobotBoost>());
    for (const auto& boost : AllianceBoostBase::InFights()) all.push_back(boost);
    std::erase_if(all, [&](auto& boost) { return !boost || !boost->CheckIfCharMatchesConditions(robot); });
    return all;
}
static const struct : RobotHelp {
    void Raise(RobotStats& stats, const CharacterDetails& robot) const override {
        for (const auto& boost : PlayerInventory::BoostsFor(robot)) boost->Raise(stats, robot);
    }
} boosts;
static const bool helps = (RobotHelp::ofPlayer = &boosts);
int PlayerInventory::GetOwnedCurrencyBoostCount() const {
    int count = 0;
    for (const auto& boost : Warehouse::All<BoostBase>())
        if (boost->m_eBoostType == eBoostType::CASH_MULTIPLIER_BOOST)
            count += Count({eItemCategory::BOOSTS, boost->m_eBoostID});
    return count;
}

std::vector<Ptr<LevelUpMaterial>> PlayerInventory::GetOwnedLevelUpMaterial() const {
    std::vector<Ptr<LevelUpMaterial>> units;
    for (const auto& [thing, count] : m_ItemsInventory->Things())
        if (thing.category == eItemCategory::CHAR_LEVELUP_MATERIAL)
            units.insert(units.end(), std::size_t(count), ItemFamily::Find(thing).As<LevelUpMaterial>());
    return units;
}

bool PlayerInventory::GetSeasonPassOwned() const { return m_OwnedSeasonPass->IsRunning(); }

void PlayerInventory::AllotSeasonPass(eSeasonPassType type) {
    const SeasonPassCollection& passes = *Warehouse::Instance().MySeasonPassCollection;
    auto pass = passes.GetSeasonPassReference(type);
    if (!pass) return;
    m_OwnedSeasonPass->m_eSeasonPassType = type;
    m_OwnedSeasonPass->m_PassUniqueID = pass->m_PassUniqueID;
    m_OwnedSeasonPass->Follow(*pass);
    OnSeasonPassChangedEvent(passes.GetSeasonPassActive(), true);
    TryMoveValidItemsFromStash();
}

void PlayerInventory::ValidateSeasonPass() {
    const std::int64_t now = GameClock::Seconds();
    OwnedSeasonPass& own = *m_OwnedSeasonPass;
    const SeasonPassCollection& passes = *Warehouse::Instance().MySeasonPassCollection;
    if (own.m_eSeasonPassType == eSeasonPassType::NONE) {
        // Gives a season pass back that ended too early because the clock was ahead.
        auto pass = passes.GetSeasonPassReference(own.m_PassUniqueID);
        if (pass && pass->GetValid(now)) AllotSeasonPass(pass->m_eSeasonPassCollectionType);
        return;
    }
    if (now < own.m_EndTime) return;
    own.m_eSeasonPassType = eSeasonPassType::NONE;
    OnSeasonPassChangedEvent(passes.GetSeasonPassActive(), false);
    ValidateSeasonItems(now);
    MoveAllExtraItemsToStash();
}

void PlayerInventory::ValidateSeasonItems(std::int64_t time) {
    auto isOver = [time](auto& reroll) { return !reroll.GetValid(time); };
    if (m_ItemsInventory->m_OwnedGachaReRollList.Update(isOver)) OnInventoryChangedEvent();
}
void PlayerInventory::ValidateFromSeasonPassCollection() {
    m_OwnedSeasonPass->ValidateFromSeasonPassCollection();
    m_ItemsInventory->ValidateFromSeasonPassCollection();
    m_StashInventory->ValidateFromSeasonPassCollection();
}
