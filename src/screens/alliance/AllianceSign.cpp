#include "screens/alliance/AllianceSign.h"

#include "engine/base/Text.h"
#include "engine/widgets/Theme.h"
#include "online/clan/AsyncAlliance.h"
#include "online/clan/QV_Clan.h"
#include "player/ProfileSelectData.h"
#include "robots/CharMasterCollection.h"
#include "screens/squad/SquadLook.h"

LAYOUT_CLASS(AllianceSign);

void AllianceSign::Show(const QV_Clan& clan) { Show(ParseInt(AsyncAlliance::ClanIcon(clan.customData), 1)); }

void AllianceSign::Show(int number) {
    constexpr int Emblems = 12, Colors = AsyncAlliance::ICON_COUNT / Emblems;
    // Numbers next to each other differ in emblem and colour.
    int index = std::clamp(number, 1, AsyncAlliance::ICON_COUNT) - 1;
    Show(index % Emblems + 1, index % Colors + 1);
}
void AllianceSign::Show(int emblem, int color) {
    spriteEmblem->SetSprite(fmt::format("AllianceEmblem{}", emblem));
    spriteGround->SetColor(Theme::GetColor(fmt::format("Alliance{}", color)));
}

SquadInfo BestRobotOf(const std::string& customData) {
    ProfileSelectData shown;
    shown.Load(customData);
    return shown.m_bestCharacter;
}

void ShowBestRobot(UITexture& picture, UISprite& frame, const std::string& customData) {
    ShowRobot(picture, frame, BestRobotOf(customData));
}
void ShowRobot(UITexture& picture, UISprite& frame, const SquadInfo& robot) {
    bool isKnown(CharMasterCollection::Instance().GetCharacter(robot.ID, robot.Rarity));
    picture.SetPicture(SquadLook::Portrait(robot));
    frame.SetSprite(SquadLook::GetCharacterFrame(robot.Rarity, false));
    frame.SetColor(SquadLook::GetCharacterFrameColor(robot.Rarity, !isKnown));
}
