#pragma once
#include <optional>
#include <tuple>

#include "core/Currency.h"
#include "engine/base/Event.h"
#include "progression/RepairKits.h"

// What it takes to make a squad whole again: the kits that are held, and the cheapest that can be bought for the rest.
// Kits for a whole team are used where that saves money, or where those for one robot don't suffice.
class RepairPlan {
public:
    explicit RepairPlan(const RepairKits::Robots& squad);

    bool IsEmpty() const { return steps_.empty(); }
    bool MakesAllWhole() const { return Lack() <= 0; }  // the kits there are may be too few
    int OwnKits() const;                                // that it uses up
    Currency Price() const { return {price_ > 0 ? eCurrency::Cash : eCurrency::None, price_}; }
    void CarryOut(Callback<> done) const;  // `done` comes when all is bought and used

private:
    struct Step {
        ItemInfo kit;  // its quantity says how many
        Ptr<CharacterDetails> robot;
    };
    struct Patient {
        Ptr<CharacterDetails> robot;
        float health;         // once the steps are done
        bool inTeam = false;  // that kits for teams reach
        bool IsHurt() const;
    };
    struct Choice {
        std::size_t kit = 0;
        int count = 0;
        float lack = 0;  // that it leaves
        double price = 0;
        float waste = 0;
        auto Rank() const { return std::tuple(lack, price, waste); }  // the least is the best
    };
    void FindTeam();
    void HelpTeams();
    bool HelpTeam(std::size_t kit);  // with one; false when it does nothing or there is none
    void MendOneByOne();
    // The best kits of one kind. Who is down gets one that revives, chosen together with the repair to follow, unless
    // the whole team gets that. Others get as much as they lack or the kits have. False when there is none.
    bool Add(Patient& patient, bool isRepairedAlone = true);
    std::optional<Choice> Best(const Patient& patient, bool isRepairedAlone) const;
    Choice Weigh(std::size_t kit, int most, const Patient& patient) const;
    void CountRest(Choice& first, Patient patient) const;  // what makes him whole after these
    void Take(std::size_t kit, int count, const Ptr<CharacterDetails>& robot);
    int Missing(std::size_t kit, int count) const;  // of so many
    float Lack() const;                             // of health, in robots
    bool IsBetterThan(const RepairPlan& other) const;
    static void Buy(std::vector<ItemInfo> missing, std::vector<Step> steps, Callback<> done);

    std::vector<ItemInfo> kits_;  // their quantity says how many are left
    std::vector<double> prices_;  // of one in cash
    std::vector<int> sold_;       // so many more can be bought
    std::vector<Patient> patients_;
    std::vector<Step> steps_;
    std::vector<ItemInfo> missing_;
    double price_ = 0;
};
