#include "progression/RepairPlan.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "characters/CharacterDetails.h"
#include "economy/HealReviveKits.h"
#include "economy/store/ItemShop.h"

static bool IsForTeams(const ItemInfo& kit) {
    return HealthReviveKitCollection::GetHealKitTeam(eHealKitType(kit.Subtype1));
}
static bool Revives(const ItemInfo& kit) {
    return HealthReviveKitCollection::GetHealKitRevive(eHealKitType(kit.Subtype1));
}

RepairPlan::RepairPlan(const RepairKits::Robots& squad) : kits_(RepairKits::All()) {
    std::erase_if(kits_, [](const ItemInfo& kit) { return kit.Value < 1; });
    for (const ItemInfo& kit : kits_) {
        Currency price = ItemShop::Price(kit);
        prices_.push_back(price.Amount);
        sold_.push_back(price.Type == eCurrency::Cash ? ItemShop::Most(kit) : 0);
    }
    for (auto& robot : squad)
        if (robot->IsHurt()) patients_.push_back({robot, robot->CurrentHealth()});
    RepairPlan before = *this;
    MendOneByOne();
    for (std::size_t kit = 0; kit < kits_.size(); ++kit)
        for (RepairPlan helped = before; helped.HelpTeam(kit); before = helped) {
            RepairPlan other = helped;
            other.MendOneByOne();
            if (other.price_ >= price_) break;
            *this = other;
        }
}

int RepairPlan::OwnKits() const {
    int count = 0;
    for (const Step& step : steps_) count += step.kit.Quantity;
    for (const ItemInfo& bought : missing_) count -= bought.Quantity;
    return count;
}

void RepairPlan::MendOneByOne() {
    for (Patient& patient : patients_)
        if (patient.health > 0 || Add(patient, true))
            if (patient.health + 1 <= patient.robot->m_Health) Add(patient, false);
    for (const ItemInfo& kit : missing_) price_ += ItemShop::Price(kit, kit.Quantity).Amount;
}

bool RepairPlan::HelpTeam(std::size_t kit) {
    if (!IsForTeams(kits_[kit]) || kits_[kit].Quantity < 1) return false;
    Ptr<CharacterDetails> helped;
    for (Patient& patient : patients_) {
        const float full = patient.robot->m_Health;
        if (patient.health + 1 > full || (patient.health <= 0) != Revives(kits_[kit])) continue;
        patient.health = std::min(patient.health + RepairKits::HealthOf(kits_[kit], *patient.robot), full);
        helped = patient.robot;
    }
    if (!helped) return false;
    --kits_[kit].Quantity;
    steps_.push_back({kits_[kit], helped});
    steps_.back().kit.Quantity = 1;
    return true;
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

bool RepairPlan::Add(Patient& patient, bool revives) {
    std::optional<Choice> best;
    for (std::size_t i = 0; i < kits_.size(); ++i) {
        if (IsForTeams(kits_[i]) || Revives(kits_[i]) != revives) continue;
        Choice choice = Weigh(i, *patient.robot, revives, patient.health);
        if (choice.missing > sold_[i]) continue;
        if (!best || std::pair(choice.price, choice.waste) < std::pair(best->price, best->waste)) best = choice;
    }
    if (!best) return false;
    ItemInfo& kit = kits_[best->kit];
    kit.Quantity -= best->count - best->missing;
    sold_[best->kit] -= best->missing;
    steps_.push_back({kit, patient.robot});
    steps_.back().kit.Quantity = best->count;
    if (best->missing > 0) Lack(kit, best->missing);
    patient.health += RepairKits::HealthOf(kit, *patient.robot) * float(best->count);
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
