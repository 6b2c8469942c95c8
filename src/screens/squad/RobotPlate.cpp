#include "screens/squad/RobotPlate.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "fight/menu/MenuManagerEvents.h"
#include "player/PlayerData.h"
#include "robots/CharacterDetails.h"
#include "screens/squad/RobotHead.h"
#include "screens/squad/SquadLook.h"

LAYOUT_CLASS(RobotPlate);

float RobotPlate::Room() { return UIRoot::Screen().x * 0.44f; }

void RobotPlate::Created() { UIRoot::OnResize.Add(this, &RobotPlate::Measure); }

// Limits the width of the robot's name, so that it fits into the window.
void RobotPlate::Measure() {
    const float left = -250, width = std::min(640.0f, UIRoot::Screen().x * 0.36f - 180);
    labelName->SetWidth(width), labelName->SetPlace({left + width / 2, labelName->Place().y});
}

void RobotPlate::ShowBeside(const CharacterDetails* robot, eGameMode place, bool isBeaten) {
    Object().SetActive(robot);
    MenuManagerEvents::OnStageBackgroundEvent(place);
    float health = isBeaten ? 0 : robot ? robot->HealthFactor(place) : 1;
    MenuManagerEvents::ShowBesidePage({robot ? robot->Info() : SquadInfo()}, MenuManagerEvents::Stands(health));
    if (robot) Show(*robot);
}

void RobotPlate::Show(const CharacterDetails& robot) {
    Measure();
    labelName->SetText(ToUpper(robot.GetNameDisplay()));
    if (labelRating) labelRating->SetNumber(SquadLook::GetRating(robot, robot.m_CharRating));
    spriteClass->SetSprite(SquadLook::GetTypeSprite(robot.m_characterColors));
    RobotHead::ShowStars(robot, *gridStars, spriteStars, *spriteHero);
}

void RobotPlate::ShowBest(eGameMode place) {
    ShowBeside(FirstStanding(PlayerData::Instance->AllCharacters(), place), place);
}

const CharacterDetails* RobotPlate::FirstStanding(const std::vector<Ptr<CharacterDetails>>& robots, eGameMode place) {
    auto first = std::ranges::find_if(robots, [=](auto& robot) { return robot->HealthFactor(place) > 0; });
    return first != robots.end() ? first->Get() : robots.empty() ? nullptr : robots.front().Get();
}
