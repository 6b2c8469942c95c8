#pragma once
#include <string_view>
#include <vector>

#include "fight/events/TutorialEvents.h"

namespace engine {
class Json;
}

// Which steps of the first-time tutorial the player has finished, in that order.
class TutorialProgressionData {
public:
    bool GetTutorialComplete(eTutorial tutorial) const;  // NONE counts as complete
    void SetTutorialComplete(eTutorial tutorial);
    void ResetTutorial(eTutorial tutorial);
    void ResetAll() { _tutorialsComplete.clear(); }
    void SetTutorialCompleteAll();
    static eTutorial GetTutorial(std::string_view name);  // by its exact name, else NONE

    engine::Json Pack() const;
    void Load(const engine::Json& saved);  // adds to what is complete; anything but a list is ignored

private:
    std::vector<eTutorial> _tutorialsComplete;
};
