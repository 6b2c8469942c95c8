#include "screens/social/Deeds.h"

#include <algorithm>
#include <functional>
#include <iterator>

#include "config/Localization.h"
#include "core/CharacterTypes.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/frontend/MachineSign.h"
#include "online/records/ActivityCalls.h"
#include "online/records/QV_User.h"
#include "progression/EpisodeData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/alliance/chat/UIChatMessage.h"
#include "screens/story/StoryTitles.h"

LAYOUT_CLASS(DeedLines);

static bool IsWin(const QV_Activity& deed) {  // a victory over another player
    constexpr std::string_view wins[] = {"CHALLENGE_WON", "RAID_WON", "GUARDS_WON", "VERSUS_WON"};
    return std::ranges::count(wins, deed.type) > 0;
}

void DeedLines::Show(const std::string& userName) {
    if (userName != _userName) Load({});
    _userName = userName;
    AskService(GetActivityOutbox::Of(userName), {this, [this, userName](auto& answer) {
                                                     if (answer && userName == _userName) AddOwn(answer->activities);
                                                 }});
}

// Adds what the player of this game has won against the player whose deeds are listed.
void DeedLines::AddOwn(List<QV_Activity> deeds) {
    auto answered = [this, deeds, userName = _userName](auto& own) mutable {
        if (userName != _userName) return;
        if (own)
            std::ranges::copy_if(own->activities, std::back_inserter(deeds),
                                 [&](auto& deed) { return IsWin(*deed) && deed->data["username"] == userName; });
        StableSort(deeds, std::greater(), &QV_Activity::creationTimeStamp);
        Load(deeds);
    };
    AskService(GetActivityOutbox{{QV_SignedIn::Me()}}, {this, answered});
}

void DeedLines::Load(const List<QV_Activity>& deeds) {
    for (std::size_t i = 0; i < labelsDeed.size(); ++i) {
        const QV_Activity* deed = i < deeds.size() ? deeds[i].Get() : nullptr;
        const bool isOwn = deed && !deed->creator->IsMatched(_userName);
        labelsDeed[i]->SetText(isOwn ? Localize("k_DEED_" + deed->type + "_OWN") : deed ? Text(*deed) : "");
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
    if (IsWin(deed) && field("name") == QV_SignedIn::userName) return Localize(key + "_YOU");
    if (IsWin(deed)) return Localize(key, MachineSign::Name(field("name"), field("is_bot") == "true"));
    if (deed.type == "LEVEL_REACHED") return Localize(key, field("level"));
    // Endless seasons are generated for each player and not kept, so the title can only come from the name of the map.
    if (std::vector<std::string> at = Split(field("episode"), ','); deed.type == "STORY_ENDED" && at.size() == 3) {
        std::string title = ParseInt(at[0]) < 0 ? EpisodeData::TitleOf(field("map")) : "";
        return Localize(
            key, title.empty() ? StoryTitles::Episode(ParseInt(at[0]), ParseInt(at[1]), ParseInt(at[2])) : title);
    }
    return "";
}
