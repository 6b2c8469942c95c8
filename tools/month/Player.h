#pragma once
#include <atomic>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Collector.h"
#include "engine/base/Event.h"
#include "localservice/LocalService.h"
#include "month/Diary.h"
#include "month/Odds.h"
#include "screens/nodemap/MapFight.h"
#include "tester/Wanderer.h"

class EventData;
class ModeSpecificEnergy;

struct Habits {
    struct Sitting {
        int hour, minutes;
    };
    const char* name;
    float skill;  // from 0 to 1
    std::vector<Sitting> day;
    int awayFrom = 0, awayUntil = 0;  // first and last day of a break from the game
    bool weekends = false;            // plays only on Saturdays and Sundays
};

// A simulated player, who plays for weeks on a service whose clock can be moved, without a window.
class Player : public engine::Tracked {
public:
    struct Options {
        int days = 30;
        unsigned seed = 1;
        // The order in which the player plays the modes: S for story, T for tour, E for live events, V for versus, A
        // for alliance.
        std::string order = "SSETVSETAV";
        bool upgrades = true, wasteful = false, tells = false, films = false;
        int presses = 0;                    // random button presses after each session
        std::function<void()> onSitting{};  // called after each session
        std::string keep;                   // folder that gets a copy of the player's data after each of `keptDays`
        std::vector<int> keptDays;
    };
    Player(const Habits& habits, const Options& options);
    ~Player();
    bool Live();  // false if the player couldn't start, or if a mode had no fight in three days

private:
    enum class Step { Won, Lost, Nothing };

    bool Start();
    void SignUp();
    void JoinAlliance();
    void Dismiss();  // closes popups, and skips those about rewards
    void Wait(double seconds);
    int Level() const;

    void Sit(int minutes);
    void Keep(int day) const;
    void Collect();
    void TakeGoals();
    void UseAll();
    void Look();
    Step Play(char what);
    Step PlayStory();
    Step PlayTour();
    bool ChooseTourMap();
    Step PlayEvent(eGameMode mode);
    Step PlayVersus();

    void UseRefills(ModeSpecificEnergy& energy, int needed);
    void UseRest();  // uses overdrive materials, chips and boosts
    void Waste();

    int Watch(const std::string& placement);
    void WatchFilms();
    void Charge(ModeSpecificEnergy& energy, int needed);
    std::vector<RewardItem> SecondHelping() const;
    void TakeSecondHelping(const std::vector<RewardItem>& rewards);

    Step FightOnMap();
    bool EnterMap(EventData& event);
    int ChooseDifficulty(const EventData& event) const;
    void Repair();
    MapFight::Robots ChooseTeam() const;
    bool Fight(const MapFight::Robots& team);
    void Note(const MapFight::Robots& theirs, float strength);

    const Habits& habits_;
    const Options options_;
    std::atomic<std::int64_t> now_;
    LocalService service_;
    Odds odds_;
    Diary diary_;
    engine::Random chance_;
    Wanderer curiosity_;
    std::string mode_ = "start";  // present mode, for the diary
    double left_ = 0;             // remaining seconds of the session
    int form_ = 0;                // rises with victories in the story; then the player chooses a higher difficulty
    int tour_ = 0;
    // Today's defeats by event or map; after the fourth, the player leaves it for the day.
    std::map<std::string, int> lost_;
    std::map<std::string, int> robots_, ranks_;  // robots and ranks that the diary already has
    std::optional<Collector> hands_;
    std::string found_;  // letters of the modes in `order` that had a fight
    bool hasTriedToJoin_ = false;
    int victories_ = 0;
};
