#pragma once
#include "economy/Currency.h"
#include "engine/base/Event.h"
#include "progression/RepairKits.h"

// What it takes to make a squad whole again, one robot after the other: the kits that are held, and the cheapest that
// can be bought for the rest. Kits for a whole team are used where that saves money.
class RepairPlan {
public:
    explicit RepairPlan(const RepairKits::Robots& squad);

    bool IsEmpty() const { return steps_.empty(); }
    int OwnKits() const;  // that it uses up
    Currency Price() const { return {price_ > 0 ? eCurrency::Cash : eCurrency::None, price_}; }
    void CarryOut(Callback<> done) const;  // `done` comes when all is bought and used

private:
    struct Step {
        ItemInfo kit;  // its quantity says how many
        Ptr<CharacterDetails> robot;
    };
    struct Patient {
        Ptr<CharacterDetails> robot;
        float health;  // once the steps are done
    };
    struct Choice {
        std::size_t kit = 0;
        int count = 0, missing = 0;
        double price = 0;
        float waste = 0;
    };
    void MendOneByOne();
    bool HelpTeam(std::size_t kit);  // with one that is held; false when it does nothing
    // Reviving gives it some health, repairing takes it to the full. False when no kit does it.
    bool Add(Patient& patient, bool revives);
    Choice Weigh(std::size_t kit, const CharacterDetails& robot, bool revives, float health) const;
    void Lack(const ItemInfo& kit, int count);
    static void Buy(std::vector<ItemInfo> missing, std::vector<Step> steps, Callback<> done);

    std::vector<ItemInfo> kits_;  // their quantity says how many are left
    std::vector<double> prices_;  // of one in cash
    std::vector<int> sold_;       // so many more can be bought
    std::vector<Patient> patients_;
    std::vector<Step> steps_;
    std::vector<ItemInfo> missing_;
    double price_ = 0;
};
