#include "screens/social/Deeds.h"

#include "characters/CharMasterCollection.h"
#include "characters/CharacterDetails.h"
#include "characters/CharacterTypes.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "online/frontend/MachineSign.h"
#include "online/records/ActivityCalls.h"
#include "online/service/Ask.h"
#include "online/service/QV_SignedIn.h"
#include "progression/EpisodeData.h"
#include "screens/alliance/chat/UIChatMessage.h"
#include "screens/story/StoryTitles.h"

LAYOUT_CLASS(DeedLines);

void DeedLines::Show(const std::string& userName) {
    if (userName != _userName) Load({});
    _userName = userName;
    AskService(GetActivityOutbox::Of(userName), {this, [this, userName](auto& answer) {
                                                     if (answer && userName == _userName) Load(answer->activities);
                                                 }});
}

void DeedLines::Load(const List<QV_Activity>& deeds) {
    for (std::size_t i = 0; i < labelsDeed.size(); ++i) {
        const QV_Activity* deed = i < deeds.size() ? deeds[i].Get() : nullptr;
        labelsDeed[i]->SetText(deed ? Text(*deed) : "");
        UIChatMessage::ShowAgo(*labelsDeedTime[i], deed ? deed->creationTimeStamp : 0);
    }
}

std::string DeedLines::Text(const QV_Activity& deed) {
    auto field = [&](const char* name) { return deed.data.contains(name) ? deed.data.at(name) : std::string(); };
    auto robot = CharMasterCollection::Instance().GetCharacter(ParseEnum(field("robot"), eCharacterNames::None),
                                                               ParseEnum(field("rarity"), eRarity::NONE));
    const std::string key = "k_DEED_" + deed.type;
    if (robot)
        return Localize(key, robot->GetNameDisplay(),
                        Localize("k_RARITY_" + std::string(engine::NameOf(robot->m_characterRarity))), field("rank"));
    if (deed.type == "CHALLENGE_WON" && field("name") == QV_SignedIn::userName) return Localize(key + "_YOU");
    if (deed.type == "CHALLENGE_WON") return Localize(key, MachineSign::Name(field("name"), field("is_bot") == "true"));
    if (deed.type == "LEVEL_REACHED") return Localize(key, field("level"));
    // Seasons without end are made for each player, and forgotten: only the name of the map says what it was.
    if (std::vector<std::string> at = Split(field("episode"), ','); deed.type == "STORY_ENDED" && at.size() == 3) {
        std::string title = ParseInt(at[0]) < 0 ? EpisodeData::TitleOf(field("map")) : "";
        return Localize(
            key, title.empty() ? StoryTitles::Episode(ParseInt(at[0]), ParseInt(at[1]), ParseInt(at[2])) : title);
    }
    return "";
}
