#pragma once
#include <string_view>
#include <vector>

#include "engine/base/JsonForward.h"
#include "ui/events/TutorialEvents.h"

// The lessons of the tutorial that the player has finished or skipped.
class TutorialProgressionData {
public:
    static inline const TutorialProgressionData* Instance = nullptr;
    static bool HasLearnt(eTutorial tutorial) { return Instance && Instance->GetTutorialComplete(tutorial); }

    bool GetTutorialComplete(eTutorial tutorial) const;  // NONE counts as complete
    void SetTutorialComplete(eTutorial tutorial);
    void ResetTutorial(eTutorial tutorial);
    // Call it before reading another save, because `Load` only adds lessons.
    void ResetAll() { _tutorialsComplete.clear(), _left.clear(); }
    void SetTutorialCompleteAll();
    // Lessons that the player has skipped. They count as complete, and the player can take them up again.
    void SetLeft(eTutorial tutorial);
    void SetTakenUp(eTutorial tutorial);
    bool HasLeft(eTutorial tutorial) const;
    const std::vector<eTutorial>& Left() const { return _left; }
    static eTutorial GetTutorial(std::string_view name);  // by exact name, otherwise NONE

    engine::Json Pack() const;
    void Load(const engine::Json& saved);  // adds finished lessons; ignores anything but a list
    engine::Json PackLeft() const;
    void LoadLeft(const engine::Json& saved);

private:
    std::vector<eTutorial> _tutorialsComplete, _left;
};
