#include "progression/tutorial/TutorialProgressionData.h"

#include <algorithm>

#include "engine/base/Json.h"
#include "engine/base/Text.h"

bool TutorialProgressionData::GetTutorialComplete(eTutorial tutorial) const {
    return tutorial == eTutorial::NONE || std::ranges::find(_tutorialsComplete, tutorial) != _tutorialsComplete.end();
}

void TutorialProgressionData::SetTutorialComplete(eTutorial tutorial) {
    if (std::ranges::find(_tutorialsComplete, tutorial) == _tutorialsComplete.end())
        _tutorialsComplete.push_back(tutorial);
}

void TutorialProgressionData::ResetTutorial(eTutorial tutorial) { std::erase(_tutorialsComplete, tutorial); }

void TutorialProgressionData::SetTutorialCompleteAll() {
    for (int step = 0; step < Number(eTutorial::MAX); ++step) SetTutorialComplete(eTutorial(step));
}

eTutorial TutorialProgressionData::GetTutorial(std::string_view name) {
    for (eTutorial step : EnumValues<eTutorial>())
        if (NameOf(step) == name) return step;
    return eTutorial::NONE;
}

engine::Json TutorialProgressionData::Pack() const {
    engine::Json list = engine::Json::List();
    for (eTutorial step : _tutorialsComplete) list.Add(Number(step));
    return list;
}

void TutorialProgressionData::Load(const engine::Json& saved) {
    if (!saved.IsList()) return;
    for (const engine::Json& step : saved.Items()) SetTutorialComplete(eTutorial(ParseInt(step.Text(), 0)));
}
