#include "player/TutorialProgressionData.h"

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

void TutorialProgressionData::SetLeft(eTutorial tutorial) {
    SetTutorialComplete(tutorial);
    if (!HasLeft(tutorial)) _left.push_back(tutorial);
}
void TutorialProgressionData::SetTakenUp(eTutorial tutorial) { std::erase(_left, tutorial); }
bool TutorialProgressionData::HasLeft(eTutorial tutorial) const {
    return std::ranges::find(_left, tutorial) != _left.end();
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

static engine::Json PackSteps(const std::vector<eTutorial>& steps) {
    engine::Json list = engine::Json::List();
    for (eTutorial step : steps) list.Add(Number(step));
    return list;
}

engine::Json TutorialProgressionData::Pack() const { return PackSteps(_tutorialsComplete); }
engine::Json TutorialProgressionData::PackLeft() const { return PackSteps(_left); }

void TutorialProgressionData::Load(const engine::Json& saved) {
    if (!saved.IsList()) return;
    for (const engine::Json& step : saved.Items()) SetTutorialComplete(eTutorial(ParseInt(step.Text(), 0)));
}
void TutorialProgressionData::LoadLeft(const engine::Json& saved) {
    for (const engine::Json& step : saved.Items()) SetLeft(eTutorial(ParseInt(step.Text(), 0)));
}
