#include "tester/SeenPage.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <regex>

#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "engine/widgets/UIInput.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/Widgets.h"
#include "screens/alliance/PanelMenuAllianceClanSearch.h"
#include "screens/frame/UIManager.h"
#include "screens/menu/PanelMenuNavigation.h"
#include "screens/menu/PanelMenuPlayer.h"
#include "screens/social/PanelMenuSocial.h"
#include "screens/squadselect/PanelMenuSquadSelectVersusObject.h"
#include "ui/PopUpBase.h"
#include "ui/PopupManager.h"
#include "ui/events/ScreenOrder.h"

namespace {

using Countdown = SeenPage::Countdown;

// Reads the time from a text such as "1d 4h 3m", "04m 12s" or "23:55:45".
std::optional<Countdown> CountdownIn(const std::string& text) {
    static const std::regex parts(R"((\d+) ?([dhms])\b)"), clock(R"((?:(\d+):)?(\d\d?):(\d\d)\b)");
    std::smatch found;
    if (std::regex_search(text, found, clock))
        return Countdown{(engine::ParseInt(found[1].str()) * 60 + engine::ParseInt(found[2].str())) * 60 +
                             engine::ParseInt(found[3].str()),
                         1};
    Countdown all{0, 0};
    for (std::sregex_iterator part(text.begin(), text.end(), parts), end; part != end; ++part) {
        char unit = (*part)[2].str()[0];
        all.unit = unit == 'd' ? 86400 : unit == 'h' ? 3600 : unit == 'm' ? 60 : 1;
        all.seconds += engine::ParseInt((*part)[1].str()) * all.unit;
    }
    return all.unit ? std::optional(all) : std::nullopt;
}

std::string TailOf(std::string path) {
    std::size_t from = path.size();
    for (int names = 3; names > 0 && from != path.npos; --names) from = path.rfind('/', from - 1);
    return from == path.npos ? path : path.substr(from + 1);
}

// Identifies a countdown by its object and the texts beside it, because all rows of a list have the same object names.
std::string PlaceOf(const SceneObject& countdown) {
    std::vector<UILabel*> labels;
    for (SceneObject* around = countdown.Parent(); around && labels.size() < 2; around = around->Parent())
        labels = around->GetAllInChildren<UILabel>();
    std::string place = TailOf(countdown.Path());
    for (UILabel* label : labels)
        if (!CountdownIn(label->Text())) place += " " + label->Text();
    return place;
}

// Texts that may change at any time: news that take turns, texts about the present moment, what somebody has chosen or
// typed, and numbers that an alliance's members change all the time.
bool IsOfTheMoment(const UILabel& label, const SceneObject& object) {
    static const std::regex changes(R"(\bago\b|NEW|^New$|^-\d+[hm] )"),
        places(
            "/(objMessage|infoPlayer|devStats|PanelMenuSquadSelectTeamListObject|panelRightUpgrade|labelExperience|"
            "panelList/(plate|objOpponent)|widgetEnergy|_inbox|_chosen|buttonStash\\w*|PanelMenuAllianceUserChatObject|"
            "PanelMenuSquadTagObject|_season/objSeason/labelRespect|labelScoreOwn|labelScoreRival|inputType|"
            "listStash/.*/labelCount|\\d\\d_Node/.*/label(Info|Count))\\b"),
        popups(  // popups that are read once and then closed
            "/PanelPopup((Alliance)?Leaderboard|AllianceBoosts/labelWho|AllianceClanInfo|AllianceDonatedMembers|"
            "AllianceUserSearch|AllianceWarParticipants|ClassInfo|DailyRewardsStatus|Film|InfoList|ItemInfo|ItemReward|"
            "Moves|Ok|PlayerProfile|Rewards|Synergy)\\b");
    return std::regex_search(label.Text(), changes) || std::regex_search(object.Path(), places) ||
           std::regex_search(object.Path(), popups) || object.GetInParents<UIInput>() ||
           object.GetInParents<PanelMenuNavigation>() || object.GetInParents<PanelMenuAllianceClanObject>();
}

// Whether a countdown belongs to an invitation. An alliance may renew its invitation, which restarts the countdown.
bool IsInvitation(const SceneObject& object) {
    auto* letters = object.GetInParents<PanelMenuSocial>();
    return letters && letters->State() == eSocialState::INVITES;
}

// Badges of pages on which the first message or quest counts as read as soon as the page opens.
bool CountsNews(const SceneObject& object) {
    using enum UIManager::MenuState;
    return object.name == "labelBadge" && (UIManager::StateMenu() == SOCIAL || UIManager::StateMenu() == OBJECTIVES);
}

// Titles and names that say which tab, season, friend or robot is chosen, or what a popup is about.
bool IsChosen(const SceneObject& label) {
    return label.name == "labelSelected" || label.name == "labelSeason" ||
           ((label.name == "labelTitle" || label.name == "labelName") && label.Parent()->Get<PopUpBase>()) ||
           label.Path().ends_with("_card/_all/labelName") ||
           (label.name == "labelName" && label.GetInParents<SelectVersusInfoSingle>());
}

}  // namespace

bool SeenPage::IsPassing(int depth) {
    auto layer = eLayer(depth / 10);
    return layer == eLayer::NEWS || layer == eLayer::LESSON || layer == eLayer::ANSWER;
}

SeenPage SeenPage::Now() {
    SeenPage now;
    now.ahead = double(GameClock::Seconds()) - Time::Unscaled();
    std::map<const UIButton*, std::string> buttons;
    const bool isAsked = PopupManager::Instance && PopupManager::Instance->PopupActive();
    for (const UIRoot::Item& item : UIRoot::Get().Visible()) {
        auto* label = dynamic_cast<UILabel*>(item.widget);
        bool isRead = label && item.alpha > 0.6f && !IsPassing(item.depth);
        if (isRead && IsChosen(*item.object)) now.names.insert(label->Text());
        if (!isRead || IsOfTheMoment(*label, *item.object) || CountsNews(*item.object)) continue;
        if (auto countdown = CountdownIn(label->Text())) {
            // The countdown to the next energy may restart at any time.
            if (item.object->GetInParents<PanelMenuPlayer>()) continue;
            if (!IsInvitation(*item.object)) now.countdowns[PlaceOf(*item.object)] = *countdown;
            if (countdown->seconds == 0) now.ended.insert(TailOf(item.object->Path()));
            continue;
        }
        // Texts behind a popup don't count, because pressing a button may have changed them.
        if (isAsked && item.depth < Number(eLayer::POPUP) * 10) continue;
        auto* button = item.object->GetInParents<UIButton>();
        if (!button) now.names.insert(item.object->name);
        else if (item.object->name.find("adge") == std::string::npos) buttons[button] += " " + label->Text();
        now.texts.insert(TailOf(item.object->Path()) + " " + label->Text());
    }
    for (auto& [button, text] : buttons) now.texts.insert(button->Object().name + " with" + text);
    return now;
}

std::string SeenPage::MissingIn(const SeenPage& other) const {
    std::string missing;
    for (const std::string& text : texts)
        if (!other.texts.contains(text)) missing += "\"" + text + "\" ";
    return missing;
}

// Countdowns that were close to their end don't count, because they may have restarted.
std::string SeenPage::LaterThan(const SeenPage& earlier) const {
    constexpr int NearEnd = 60, Way = 15;  // seconds; `Way` covers the time that a busy service takes to answer
    // The service has corrected the game's clock, for example after a sleep.
    if (std::abs(ahead - earlier.ahead) > Way) return "";
    for (auto& [place, now] : countdowns) {
        auto before = earlier.countdowns.find(place);
        if (before == earlier.countdowns.end() || before->second.seconds < NearEnd) continue;
        int risen = now.seconds - before->second.seconds;
        if (risen > std::max(now.unit > 1 ? now.unit : 0, Way))
            return fmt::format("{}, from {} to {} seconds", place, before->second.seconds, now.seconds);
    }
    return "";
}

std::set<std::string> SeenPage::StillSince(const SeenPage& earlier) const {
    constexpr int Longest = 60;  // seconds; shorter times are durations, for example of an ability, and don't run
    std::set<std::string> still;
    for (auto& [place, now] : countdowns) {
        auto before = earlier.countdowns.find(place);
        bool isSame = before != earlier.countdowns.end() && before->second.seconds == now.seconds;
        if (isSame && now.unit == 1 && now.seconds > Longest) still.insert(place);
    }
    return still;
}
