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
class PvEProgressionData;

struct Habits {
    struct Sitting {
        int hour, minutes;
    };
    const char* name;
    float skill;  // of his hands, from 0 to 1
    std::vector<Sitting> day;
    int awayFrom = 0, awayUntil = 0;  // days on which he doesn't come
    bool weekends = false;            // he comes on Saturdays and Sundays only
};

// Somebody who plays for weeks: the whole game without a window, on a service of its own whose clock is moved. All that
// he does goes through the game's own classes; only the fights are decided by Odds.
class Player : public engine::Tracked {
public:
    struct Options {
        int days = 30;
        unsigned seed = 1;
        // In which order he plays: story, tour, live events, versus, alliance.
        std::string order = "SSETVSETAV";
        bool upgrades = true, wasteful = false, tells = false, films = false;
        int presses = 0;                    // of buttons, after each sitting, to see what they do
        std::function<void()> onSitting{};  // is over
    };
    Player(const Habits& habits, const Options& options);
    ~Player();
    bool Live();  // all these days, then prints his diary; false when the game doesn't start

private:
    enum class Step { Won, Lost, Nothing };

    // --- the game
    bool Start();
    void SignUp();
    void JoinAlliance();
    void Dismiss();  // what the menu wants to tell
    void Wait(double seconds);
    int Level() const;

    // --- what he does
    void Sit(int minutes);
    void Collect();  // what waits for him
    void TakeGoals();
    void UseAll();  // that he has won
    void Look();    // at what is new
    Step Play(char what);
    Step PlayStory();
    Step PlayTour();
    bool ChooseTourMap();
    Step PlayEvent(eGameMode mode);
    Step PlayVersus();

    // --- his things
    void UseRefills(ModeSpecificEnergy& energy, int needed);
    void UseRest();  // overdrive, chips, boosts
    void Waste();

    // --- films
    int Watch(const std::string& placement);
    void WatchFilms();
    void Charge(ModeSpecificEnergy& energy, int needed);
    std::vector<RewardItem> SecondHelping() const;
    void TakeSecondHelping(const std::vector<RewardItem>& rewards);

    // --- a fight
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
    std::string mode_ = "start";                 // that he plays, for the diary
    double left_ = 0;                            // seconds of this sitting
    int form_ = 0;                               // rises with won story fights: then he takes harder ones
    int tour_ = 0;                               // that he plays
    std::map<std::string, int> lost_;            // today, by event or map
    std::map<std::string, int> robots_, ranks_;  // that he has been seen with
    std::optional<Collector> hands_;             // of the player of this run
    bool hasTriedToJoin_ = false;
    int victories_ = 0;
};
