#pragma once
#include <optional>
#include <tuple>

#include "core/Currency.h"
#include "engine/base/Event.h"
#include "progression/RepairKits.h"

// Plans the repair of a squad: with the player's own kits, and with the cheapest kits that can be bought for the rest.
class RepairPlan {
public:
    explicit RepairPlan(const RepairKits::Robots& squad);

    bool IsEmpty() const { return steps_.empty(); }
    bool MakesAllWhole() const { return Lack() <= 0; }  // false if there aren't enough kits
    int OwnKits() const;                                // number of the player's own kits that the plan uses
    Currency Price() const { return {price_ > 0 ? eCurrency::Cash : eCurrency::None, price_}; }
    void CarryOut(Callback<> done) const;

private:
    struct Step {
        ItemInfo kit;  // `Quantity` is the number to use
        Ptr<CharacterDetails> robot;
    };
    struct Patient {
        Ptr<CharacterDetails> robot;
        float health;         // health that the robot will have after the kits that are planned already
        bool inTeam = false;  // team kits repair this robot too
        bool IsHurt() const;
    };
    struct Choice {
        std::size_t kit = 0;
        int count = 0;
        float lack = 0;  // health that the robot still lacks after the repair
        double price = 0;
        float waste = 0;
        auto Rank() const { return std::tuple(lack, price, waste); }  // the lowest is the best
    };
    void FindTeam();
    void HelpTeams();
    bool HelpTeam(std::size_t kit);
    void MendOneByOne();
    // Adds the best kits of one kind; false if there are none. A knocked-out robot gets a revive kit, which is chosen
    // together with the repair that follows, unless a team kit will do the repair (`isRepairedAlone` is false).
    bool Add(Patient& patient, bool isRepairedAlone = true);
    std::optional<Choice> Best(const Patient& patient, bool isRepairedAlone) const;
    Choice Weigh(std::size_t kit, int most, const Patient& patient) const;
    void CountRest(Choice& first, Patient patient) const;  // adds what the rest of the repair costs
    void Take(std::size_t kit, int count, const Ptr<CharacterDetails>& robot);
    int Missing(std::size_t kit, int count) const;
    float Lack() const;  // total missing health; 1 stands for one robot's full health
    bool IsBetterThan(const RepairPlan& other) const;
    static void Buy(std::vector<ItemInfo> missing, std::vector<Step> steps, Callback<> done);

    std::vector<ItemInfo> kits_;
    std::vector<double> prices_;  // price of one kit of each kind
    std::vector<int> sold_;       // how many kits of each kind can still be bought
    std::vector<Patient> patients_;
    std::vector<Step> steps_;
    std::vector<ItemInfo> missing_;
    double price_ = 0;
};
