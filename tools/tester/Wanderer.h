#pragma once
#include <functional>
#include <glm/vec2.hpp>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Random.h"
#include "tester/Witness.h"

namespace engine {
class UICollider;
enum class Key : int;
}  // namespace engine

// Plays the whole game as somebody curious does, for tests and tools. By touch and keys he tries whatever can be
// pressed, first what he has tried least; he fights, sleeps, loses the connection, and looks for faults on each screen
// at which he stops.
class Wanderer : public engine::Tracked {
public:
    struct Fault {
        std::string kind, text;        // the first is the same for the same fault
        std::string place;             // the panels that are shown, the front one last
        std::vector<std::string> way;  // from home to there, in the words of tools/walk
    };
    struct Button {
        int presses = 0, answers = 0;  // an answer: something on the screen has changed, or a sound was heard
    };

    explicit Wanderer(unsigned seed);
    ~Wanderer() { ExpireMark(); }
    void Wander(int steps);
    void Watch();                        // notes the panels that are shown now; while he wanders he does it himself
    void Report(std::string text);       // from every thread, for others who notice one: the log
    void Note(const std::string& word);  // that somebody else leads him
    void LookAround();                   // for faults, once nothing moves
    void GoHome();                       // from wherever he is
    void Sleep(int hours);               // then he also looks whether the page has followed the news

    std::function<void(const Fault&)> onFault = [](auto&) {};  // each once
    std::function<void(const std::string& word)> onStep = [](auto&) {};
    std::function<void()> onLeave = [] {};  // a page, to compare it with what it says when he comes back
    std::function<void(bool stands)> onStandStill = [](bool) {};  // the services, while he leaves and comes back
    std::function<void(int hours)> onSleep;                 // lets them pass at the services; none: he doesn't sleep
    std::function<bool()> onSetOut = [] { return false; };  // from home; true: he was led somewhere

    bool isCritical = true;  // he looks at texts and layouts, too

    std::map<std::string, Button> buttons;  // by their panel, handler and node
    std::set<std::string> known;            // buttons that others have pressed: he looks for new ones
    std::set<std::string> panels;           // layouts and classes that were shown

private:
    template <class Step>
    void Do(const std::string& word, Step step);
    void Frame();
    void Run(int frames);
    void Press(engine::UICollider& touch);
    void PressSomething();
    void SetOut();
    void SeekFight();
    void Hold(engine::Key key);
    void TrySomethingElse();
    void SleepAtPopup();
    void Fight();
    void StartAgain();
    bool Settle();
    void Look();
    void LookAtLayout();
    void LookAtPicture();
    void ReadTexts();
    void LookAtHeadings();
    void CountFights();
    void CountMoney();
    void CountBadges();
    void LookAtClocks();
    void CompareAnew();
    bool ComeAnew();
    void Tell();  // what was reported

    engine::Random chance_;
    Witness witness_;
    std::vector<std::string> way_;
    std::vector<std::string> pressed_;                         // buttons, since he left home
    std::map<std::string, std::vector<std::string>> untried_;  // seen, but not pressed: and what leads there from home
    std::mutex mutex_;
    std::vector<std::string> reported_;
    std::set<std::string> told_, read_, pale_, clocks_;  // faults, texts, their places, those of countdowns
    std::set<std::string> sleptAt_;                      // popups: each has been left open over some hours
    int idle_ = 0, offline_ = 0;  // steps without anything to press; that are left without a connection
    int fights_ = 0;              // steps in the same fight
    unsigned frames_ = 0;
    bool heard_ = false;      // a sound of the screens
    bool comesAnew_ = false;  // next he compares the page with what it shows to somebody who comes there
    struct {
        std::string button;
        glm::vec2 place{0, 0};
    } last_;  // that he pressed
    struct {
        std::string from, to, button;
        glm::vec2 place{0, 0};
    } entrance_;  // of the page that is shown
};
