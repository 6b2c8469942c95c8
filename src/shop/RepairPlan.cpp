/*
 * Works out which repair kits go to which robot, and which of them must be bought. The constructor
 * does all the planning: it lists kits and hurt robots, picks the team that team kits reach, and
 * then compares plans with more and more team kits, each completed with kits for single robots.
 * Trial plans are plain copies of the object, so trying one changes neither the player's kits nor
 * the robots. Kits are bought and used only in CarryOut.
 */
#include "shop/RepairPlan.h"

#include <algorithm>
#include <cmath>

#include "player/items/HealReviveKits.h"
#include "robots/CharacterDetails.h"
#include "shop/ItemShop.h"

static bool IsForTeams(const ItemInfo& kit) {
    return HealthReviveKitCollection::GetHealKitTeam(eHealKitType(kit.Subtype1));
}
static bool Revives(const ItemInfo& kit) {
    return HealthReviveKitCollection::GetHealKitRevive(eHealKitType(kit.Subtype1));
}

// Less than one missing point counts as whole: with a full health of 100, 99.5 is whole and 99 is
// hurt.
bool RepairPlan::Patient::IsHurt() const { return health + 1 <= robot->FullHealth(); }

RepairPlan::RepairPlan(const RepairKits::Robots& squad) : kits_(RepairKits::All()) {
    // Must come before the loop below, because kits_, prices_ and sold_ share one index.
    std::erase_if(kits_, [](const ItemInfo& kit) { return kit.Value < 1; });
    for (const ItemInfo& kit : kits_) {
        Currency price = ItemShop::Price(kit);
        prices_.push_back(price.Amount);
        const int room = std::max(kit.QuantityMax - kit.Quantity, 0);
        // Only kits for cash may be bought, since price_ is a single sum in cash. With room for 10
        // kits, 8 owned and 5 on offer, 2 can be bought.
        sold_.push_back(price.Type == eCurrency::Cash ? std::min(ItemShop::Most(kit), room) : 0);
    }
    for (auto& robot : squad)
        if (robot->IsHurt()) patients_.push_back({robot, robot->CurrentHealth()});
    FindTeam();
    HelpTeams();
}

// If the robots are in several squads, team kits are planned for the one with the most hurt robots.
void RepairPlan::FindTeam() {
    RepairKits::Robots team;
    for (Patient& patient : patients_) {
        // A robot that is already in the largest team would only lead to the same squad again.
        if (std::ranges::count(team, patient.robot)) continue;
        auto squad = RepairKits::Squad(patient.robot);
        std::erase_if(squad, [](auto& robot) { return !robot->IsHurt(); });
        // On a tie, the squad that was found first stays.
        if (squad.size() > team.size()) team = squad;
    }
    for (Patient& patient : patients_) patient.inTeam = std::ranges::count(team, patient.robot) > 0;
}

void RepairPlan::HelpTeams() {
    // `helped` keeps the plan without the repairs of single robots, so that further team kits can
    // be added to it. `*this` holds the best complete plan so far.
    RepairPlan helped = *this;
    MendOneByOne();
    // Stops after a round without progress, or as soon as all robots become whole for free, which
    // can't be improved.
    for (bool isBetter = true; isBetter && (price_ > 0 || !MakesAllWhole());) {
        isBetter = false;
        // Each kind of kit is tried from the same starting point, although `helped` may change
        // during the round.
        const RepairPlan before = helped;
        for (std::size_t kit = 0; kit < kits_.size(); ++kit)
            for (RepairPlan next = before; next.HelpTeam(kit);) {
                RepairPlan whole = next;
                whole.MendOneByOne();
                // Goes on with one more kit of the same kind even if this one didn't pay off,
                // because two together may.
                if (!whole.IsBetterThan(*this)) continue;
                *this = whole, helped = next, isBetter = true;
            }
    }
}

int RepairPlan::OwnKits() const {
    int count = 0;
    // Steps that use 5 kits, of which 2 must be bought, leave 3 of the player's own.
    for (const Step& step : steps_) count += step.kit.Quantity;
    for (const ItemInfo& bought : missing_) count -= bought.Quantity;
    return count;
}

float RepairPlan::Lack() const {
    float lack = 0;
    // Counts shares of full health, so that big and small robots weigh the same: 25 of 100 adds
    // 0.75.
    for (const Patient& patient : patients_)
        if (patient.IsHurt()) lack += 1 - patient.health / patient.robot->FullHealth();
    return lack;
}

bool RepairPlan::IsBetterThan(const RepairPlan& other) const {
    constexpr float Trifle = 0.001f;
    float gain = other.Lack() - Lack();
    // Health goes before price. The price decides only if both plans repair equally well, apart
    // from rounding.
    return std::abs(gain) > Trifle ? gain > 0 : price_ < other.price_;
}

void RepairPlan::MendOneByOne() {
    for (Patient& patient : patients_)
        while (patient.IsHurt() && Add(patient)) {
        }
    // Priced at the end and by total count, because the cost of several units is asked for as one
    // purchase. The sum is added to price_, so this method may run only once on a plan.
    for (const ItemInfo& kit : missing_) price_ += ItemShop::Price(kit, kit.Quantity).Amount;
}

// Revives knocked-out robots first, so that a team kit repairs them, too.
bool RepairPlan::HelpTeam(std::size_t kit) {
    if (!IsForTeams(kits_[kit]) || kits_[kit].Quantity + sold_[kit] < 1) return false;
    const bool revives = Revives(kits_[kit]);
    Ptr<CharacterDetails> helped;
    for (Patient& patient : patients_) {
        if (!patient.inTeam) continue;
        // Only revives the robot, since the team kit does the repair. If there is no revive kit,
        // the robot stays down and the next line skips it.
        if (patient.health <= 0 && !revives) Add(patient, false);
        if (!patient.IsHurt() || (patient.health <= 0) != revives) continue;
        patient.health = RepairKits::HealthAfter(kits_[kit], *patient.robot, 1, patient.health);
        helped = patient.robot;
    }
    // One kit serves the whole team, so it is taken once, with the last robot that it helped as
    // its target.
    if (helped) Take(kit, 1, helped);
    return bool(helped);
}

int RepairPlan::Missing(std::size_t kit, int count) const { return std::max(count - kits_[kit].Quantity, 0); }

RepairPlan::Choice RepairPlan::Weigh(std::size_t kit, int most, const Patient& patient) const {
    const float gain = RepairKits::HealthOf(kits_[kit], *patient.robot);
    const float lacks = patient.robot->FullHealth() - patient.health;
    // With 120 points lacking and 50 per kit, 2.4 is rounded up to 3 kits. The 0.01 saves a kit
    // for a trifle: 100.4 points need 2 kits, not 3. A knocked-out robot needs a single revive
    // kit.
    const int enough = patient.health <= 0 ? 1 : int(std::ceil(lacks / gain - 0.01f));
    Choice choice{.kit = kit, .count = std::min(enough, most)};
    choice.waste = float(choice.count) * gain - lacks;
    // In the example, 3 kits waste 30 points. If there are only 2, the waste is -20, which makes a
    // lack of 20.
    choice.lack = choice.count < enough ? -choice.waste : 0;
    choice.price = Missing(kit, choice.count) * prices_[kit];
    return choice;
}

// Takes the robot by value, because the health after the first kits is only assumed here.
void RepairPlan::CountRest(Choice& first, Patient patient) const {
    patient.health = RepairKits::HealthAfter(kits_[first.kit], *patient.robot, first.count, patient.health);
    if (!patient.IsHurt()) return;
    RepairPlan rest = *this;
    // The kits of the first choice are spent, so the rest of the repair must not count on them
    // again.
    rest.kits_[first.kit].Quantity = std::max(kits_[first.kit].Quantity - first.count, 0);
    // If no kit is left for the rest, the choice is judged by the health that is still lacking.
    const Choice none{.lack = patient.robot->FullHealth() - patient.health};
    const Choice repair = rest.Best(patient, true).value_or(none);
    first.lack = repair.lack, first.waste = repair.waste;
    first.price += repair.price;
}

std::optional<RepairPlan::Choice> RepairPlan::Best(const Patient& patient, bool isRepairedAlone) const {
    const bool isDown = patient.health <= 0;
    std::optional<Choice> best;
    for (std::size_t i = 0; i < kits_.size(); ++i) {
        // Team kits are planned in HelpTeam. Revive kits fit only robots that are down, and other
        // kits only those that are up.
        if (IsForTeams(kits_[i]) || Revives(kits_[i]) != isDown) continue;
        // Compares buying the missing kits with using only the player's own, because another kind may be cheaper for
        // the rest.
        for (int most : {kits_[i].Quantity + sold_[i], kits_[i].Quantity}) {
            Choice choice = Weigh(i, most, patient);
            if (choice.count < 1) continue;
            const bool isStart =
                // Other kits must follow after a revive, or if the player's own kits of this kind aren't enough.
                isDown ? isRepairedAlone : choice.lack > 0 && choice.price <= 0;
            if (isStart) CountRest(choice, patient);
            if (!best || choice.Rank() < best->Rank()) best = choice;
        }
    }
    return best;
}

// Takes only the first part of the best choice, even if Best also weighed what follows.
// MendOneByOne calls again for the rest.
bool RepairPlan::Add(Patient& patient, bool isRepairedAlone) {
    const auto best = Best(patient, isRepairedAlone);
    if (!best) return false;
    patient.health = RepairKits::HealthAfter(kits_[best->kit], *patient.robot, best->count, patient.health);
    Take(best->kit, best->count, patient.robot);
    return true;
}

// Adds up the missing kits of each kind, because each kind is bought in one purchase.
void RepairPlan::Take(std::size_t kit, int count, const Ptr<CharacterDetails>& robot) {
    ItemInfo taken = kits_[kit], bought = taken;
    taken.Quantity = count;
    steps_.push_back({taken, robot});
    // Must be worked out before the player's stock is reduced. With 2 kits owned and 5 needed, 3
    // are bought, the stock drops by 2 and sold_ by 3.
    bought.Quantity = Missing(kit, count);
    kits_[kit].Quantity -= count - bought.Quantity;
    sold_[kit] -= bought.Quantity;
    if (bought.Quantity < 1) return;
    auto known = std::ranges::find_if(missing_, [&](const ItemInfo& other) { return other.Equals(bought); });
    if (known != missing_.end()) known->Quantity += bought.Quantity;
    else missing_.push_back(bought);
}

void RepairPlan::CarryOut(Callback<> done) const { Buy(missing_, steps_, std::move(done)); }

void RepairPlan::Buy(std::vector<ItemInfo> missing, std::vector<Step> steps, Callback<> done) {
    if (missing.empty()) {
        // Reached only when nothing is missing any more, so no kit is used before all purchases
        // have succeeded.
        for (const Step& step : steps) RepairKits::Use(step.kit, step.robot, step.kit.Quantity);
        return done();
    }
    ItemInfo next = missing.back();
    missing.pop_back();
    // Buys one kind at a time and goes on in the callback. If a purchase fails, the chain ends
    // there: no kit is used and `done` isn't called.
    ItemShop::Buy(
        next, [=] { Buy(missing, steps, done); }, next.Quantity);
}
