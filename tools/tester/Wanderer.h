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

// A simulated player who presses random buttons all over the game and reports faults, for tests and tools.
class Wanderer : public engine::Tracked {
public:
    struct Fault {
        std::string kind, text;        // faults of the same kind are reported only once
        std::string place;             // the shown panels, the front one last
        std::vector<std::string> way;  // the steps from home to the fault, as arguments for tools/walk
    };
    struct Button {
        int presses = 0, answers = 0;  // an answer is a change on the screen, or a sound; dim buttons needn't answer
    };

    explicit Wanderer(unsigned seed);
    ~Wanderer() { ExpireMark(); }
    void Wander(int steps);
    void Watch();                        // notes the panels on the screen; called automatically while `Wander` runs
    void Report(std::string text);       // may be called from any thread, for example for errors in the log
    void Note(const std::string& word);  // adds a step that the caller has done itself
    void LookAround();                   // waits until nothing moves, then checks the page
    void GoHome();                       // from any page
    void Sleep(int hours);               // lets hours pass; the next check also tests whether the page is up to date

    std::function<void(const Fault&)> onFault = [](auto&) {};
    std::function<void(const std::string& word)> onStep = [](auto&) {};
    // Called before the simulated player leaves a page, to find out whether it looks different after coming back.
    std::function<void()> onLeave = [] {};
    // Called with true when the service's own players must do nothing, and with false when they may go on.
    std::function<void(bool stands)> onStandStill = [](bool) {};
    // Lets hours pass at the service; if it isn't set, the simulated player never does that.
    std::function<void(int hours)> onSleep;
    // Called on the home page, to lead the simulated player to another page. Returns true if it has done so.
    std::function<bool()> onSetOut = [] { return false; };

    bool isCritical = true;  // checks texts and layouts, too

    std::map<std::string, Button> buttons;  // by page, panel, handler and object
    std::set<std::string> known;   // buttons that other simulated players have pressed; this one prefers others
    std::set<std::string> panels;  // layouts and classes that were shown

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
    void Tell();

    engine::Random chance_;
    Witness witness_;
    std::vector<std::string> way_;
    std::vector<std::string> pressed_;  // buttons pressed since the simulated player left the home page
    // Buttons that were seen but not pressed, with the presses that lead to them from home.
    std::map<std::string, std::vector<std::string>> untried_;
    std::mutex mutex_;
    std::vector<std::string> reported_;
    // Faults that were reported; and texts, places of texts, and countdowns that were checked.
    std::set<std::string> told_, read_, pale_, clocks_;
    std::set<std::string> sleptAt_;  // popups that were left open for some hours; once for each
    int idle_ = 0, offline_ = 0;     // steps in a row without anything to press; remaining steps without a connection
    int fights_ = 0;                 // steps in the same fight
    unsigned frames_ = 0;
    bool heard_ = false;      // a sound of the screens was played
    bool comesAnew_ = false;  // the next check leaves the page and comes back, to see whether it was up to date
    struct {
        std::string button;
        glm::vec2 place{0, 0};
    } last_;  // last pressed button
    struct {
        std::string from, to, button;
        glm::vec2 place{0, 0};
    } entrance_;  // how the present page was reached
};
