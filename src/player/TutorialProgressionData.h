#pragma once
#include <string_view>
#include <vector>

#include "ui/events/TutorialEvents.h"

namespace engine {
class Json;
}

// Which steps of the first-time tutorial the player has finished, in that order.
class TutorialProgressionData {
public:
    static inline const TutorialProgressionData* Instance = nullptr;  // of this run's player
    static bool HasLearnt(eTutorial tutorial) { return Instance && Instance->GetTutorialComplete(tutorial); }

    bool GetTutorialComplete(eTutorial tutorial) const;  // NONE counts as complete
    void SetTutorialComplete(eTutorial tutorial);
    void ResetTutorial(eTutorial tutorial);
    // Before another save is read: a newer version takes back nothing that he has learnt.
    void ResetAll() { _tutorialsComplete.clear(), _left.clear(); }
    void SetTutorialCompleteAll();  // each stands there once, also one that was complete before
    // Lessons that the player has left. They count as complete, and he can take them up again.
    void SetLeft(eTutorial tutorial);
    void SetTakenUp(eTutorial tutorial);
    bool HasLeft(eTutorial tutorial) const;
    const std::vector<eTutorial>& Left() const { return _left; }
    static eTutorial GetTutorial(std::string_view name);  // by its exact name, else NONE

    engine::Json Pack() const;
    void Load(const engine::Json& saved);  // adds to what is complete; anything but a list is ignored
    engine::Json PackLeft() const;
    void LoadLeft(const engine::Json& saved);

private:
    std::vector<eTutorial> _tutorialsComplete, _left;
};
