#include "progression/RepairPlan.h"

#include <cmath>
#include <optional>

#include "characters/CharacterDetails.h"
#include "economy/HealReviveKits.h"
#include "economy/store/ItemShop.h"

RepairPlan::RepairPlan(const RepairKits::Robots& squad) : kits_(RepairKits::All()) {
    std::erase_if(kits_, [](const ItemInfo& kit) {
        return kit.Value < 1 || HealthReviveKitCollection::GetHealKitTeam(eHealKitType(kit.Subtype1));
    });
    for (const ItemInfo& kit : kits_) {
        Currency price = ItemShop::Price(kit);
        prices_.push_back(price.Amount);
        sold_.push_back(price.Type == eCurrency::Cash ? ItemShop::Most(kit) : 0);
    }
    for (auto& robot : squad)
        if (robot->IsHurt()) PlanFor(robot);
    for (const ItemInfo& kit : missing_) price_ += ItemShop::Price(kit, kit.Quantity).Amount;
}

int RepairPlan::OwnKits() const {
    int count = 0;
    for (const Step& step : steps_) count += step.kit.Quantity;
    for (const ItemInfo& bought : missing_) count -= bought.Quantity;
    return count;
}

void RepairPlan::PlanFor(const Ptr<CharacterDetails>& robot) {
    float health = robot->CurrentHealth();
    if (health > 0 || Add(robot, true, health))
        if (health + 1 <= robot->m_Health) Add(robot, false, health);
}

RepairPlan::Choice RepairPlan::Weigh(std::size_t kit, const CharacterDetails& robot, bool revives, float health) const {
    Choice choice{.kit = kit};
    float gain = RepairKits::HealthOf(kits_[kit], robot), lacks = robot.m_Health - health;
    choice.count = revives ? 1 : int(std::ceil(lacks / gain - 0.01f));
    choice.missing = std::max(choice.count - kits_[kit].Quantity, 0);
    choice.price = choice.missing * prices_[kit];
    choice.waste = float(choice.count) * gain - lacks;
    return choice;
}

bool RepairPlan::Add(const Ptr<CharacterDetails>& robot, bool revives, float& health) {
    std::optional<Choice> best;
    for (std::size_t i = 0; i < kits_.size(); ++i) {
        if (HealthReviveKitCollection::GetHealKitRevive(eHealKitType(kits_[i].Subtype1)) != revives) continue;
        Choice choice = Weigh(i, *robot, revives, health);
        if (choice.missing > sold_[i]) continue;
        if (!best || std::pair(choice.price, choice.waste) < std::pair(best->price, best->waste)) best = choice;
    }
    if (!best) return false;
    ItemInfo& kit = kits_[best->kit];
    kit.Quantity -= best->count - best->missing;
    sold_[best->kit] -= best->missing;
    steps_.push_back({kit, robot});
    steps_.back().kit.Quantity = best->count;
    if (best->missing > 0) Lack(kit, best->missing);
    health += RepairKits::HealthOf(kit, *robot) * float(best->count);
    return true;
}

// Of each kind all are bought at once: the price of several may differ.
void RepairPlan::Lack(const ItemInfo& kit, int count) {
    auto known = std::ranges::find_if(missing_, [&](const ItemInfo& other) { return other.Equals(kit); });
    if (known != missing_.end()) return void(known->Quantity += count);
    missing_.push_back(kit);
    missing_.back().Quantity = count;
}

void RepairPlan::CarryOut(Callback<> done) const { Buy(missing_, steps_, std::move(done)); }

void RepairPlan::Buy(std::vector<ItemInfo> missing, std::vector<Step> steps, Callback<> done) {
    if (missing.empty()) {
        for (const Step& step : steps) RepairKits::Use(step.kit, step.robot, step.kit.Quantity);
        return done();
    }
    ItemInfo next = missing.back();
    missing.pop_back();
    ItemShop::Buy(
        next, [=] { Buy(missing, steps, done); }, next.Quantity);
}
