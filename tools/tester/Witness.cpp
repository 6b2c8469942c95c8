#include "tester/Witness.h"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>
#include <numeric>

#include "engine/widgets/UIRoot.h"
#include "engine/widgets/Widgets.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"
#include "hub/GameManager.h"
#include "player/items/PlayerWallet.h"
#include "screens/frame/UIManager.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/squad/PanelMenuSquadObject.h"
#include "ui/PopUpBase.h"

namespace {

// Finds the numbers in a text, such as 1250 in "1,250 gold".
template <class Found>
void ForNumbers(const std::string& text, Found found) {
    auto isDigit = [&](std::size_t i) { return i < text.size() && text[i] >= '0' && text[i] <= '9'; };
    std::int64_t sum = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (!isDigit(i)) continue;
        std::int64_t number = 0;
        for (; isDigit(i) || (i < text.size() && text[i] == ',' && isDigit(i + 1)); ++i)
            if (text[i] != ',' && number < 1'000'000'000'000) number = number * 10 + (text[i] - '0');
        found(number), sum += number;
    }
    if (text.find(" + ") != text.npos) found(sum);
}

}  // namespace

Witness::Witness() {
    PlayerWallet::OnCurrencyChangeEvent.Add(this, [this](eCurrency currency, std::int64_t, int change) {
        // The number of readings for which the screen may explain a change before it comes: ten seconds, and longer for
        // a price, because the game may ask a question first.
        constexpr int Moment = 60, Question = 200;
        if (change > 0) gains_.push_back({currency, change, now_ - Moment});
        else if (!WasTakenBack(currency, -change) && !WasRead(-change, now_ - Question))
            doubts_.push_back(fmt::format("{} goes, and nothing said so: {}", NameOf(currency), -change));
    });
}

// Whether the player gives back a gain. This happens after the reroll of a loot case, with money that the screen hadn't
// shown yet.
bool Witness::WasTakenBack(eCurrency currency, std::int64_t amount) {
    auto isSame = [=](const Change& gain) { return gain.currency == currency && gain.amount == amount; };
    for (auto* gains : {&gains_, &forgotten_})
        if (auto gain = std::ranges::find_if(*gains, isSame); gain != gains->end()) return gains->erase(gain), true;
    return false;
}

void Witness::Watch() {
    ++now_;
    for (const UIRoot::Item& item : UIRoot::Get().Visible())
        if (auto* label = dynamic_cast<UILabel*>(item.widget); label && item.alpha > 0.3f) {
            const bool isPrize = label->Object().GetInParents<PanelMenuItemObject>();
            ForNumbers(label->Text(), [&](std::int64_t number) {
                numbers_[number] = now_;
                if (isPrize) prizes_[number] = now_;
            });
        }
    SeeRobots();
}

// A robot must look the same in the fight as on the page before it.
void Witness::SeeRobots() {
    std::set<std::string> looks;
    for (auto* robot : FindAll<RobotBody>())
        if (robot->Object().IsActiveInScene()) looks.insert(robot->Look().name);
    if (looks.empty()) return;
    if (GameManager::State() == eGameState::MENU) onStage_ = looks;
    bool isFight = GameManager::State() == eGameState::GAME && UIManager::StateGame() == UIManager::GameState::FIGHT;
    if (!isFight) return;
    auto nameOf = [](const std::string& look) { return look.substr(0, look.find('+')); };
    for (const std::string& look : std::exchange(onStage_, {})) {
        auto same = std::ranges::find(looks, nameOf(look), nameOf);
        if (same != looks.end() && !looks.contains(look))
            doubts_.push_back(fmt::format("A robot wears something else in the ring: {}, not {}", *same, look));
    }
}

// A robot of the player must have the same rating everywhere on a page.
void Witness::CompareRatings() {
    std::map<std::pair<const PopUpBase*, std::string>, std::string> ratings;
    for (auto* card : FindAll<PanelMenuSquadObject>()) {
        SceneObject *name = card->Object().FindChild("labelName"), *rating = card->Object().FindChild("labelRating");
        if (!card->Owned() || !name || !rating || !rating->IsActiveInScene()) continue;
        std::string robot = fmt::format("{} {}", NameOf(card->Rarity()), name->Get<UILabel>()->Text());
        std::string text = rating->Get<UILabel>()->Text();
        auto* popup = card->Object().GetInParents<PopUpBase>();
        const std::string& known = ratings.try_emplace({popup, robot}, text).first->second;
        if (known != text) doubts_.push_back(fmt::format("A robot has two ratings: {}, {} and {}", robot, known, text));
    }
}

// Whether the screen has shown a number. For 6,000 it accepts "6,000", and also "x3" beside "2,000".
bool Witness::WasRead(std::int64_t number, int since) const {
    constexpr int Most = 20;
    auto isRead = [&](std::int64_t part) {
        auto found = numbers_.find(part);
        return found != numbers_.end() && found->second >= since;
    };
    if (isRead(number)) return true;
    for (int times = 2; times <= Most; ++times)
        if (number % times == 0 && isRead(times) && isRead(number / times)) return true;
    return false;
}

// Whether the screen has shown an amount on two tiles: a fight's prize, and the bonus of a belt.
bool Witness::WasReadInParts(std::int64_t number, int since) const {
    return std::ranges::any_of(prizes_, [&](auto& part) {
        auto rest = prizes_.find(number - part.first);
        return part.second >= since && rest != prizes_.end() && rest->second >= since;
    });
}

// The screen may show the gain by itself, or in a sum with other gains.
bool Witness::WasTold(std::size_t gain) const {
    const Change& own = gains_[gain];
    for (std::size_t first = 0; first <= gain; ++first) {
        std::int64_t sum = 0;
        for (std::size_t i = first; i < gains_.size(); ++i) {
            if (gains_[i].currency == own.currency) sum += gains_[i].amount;
            if (i >= gain && (WasRead(sum, own.since) || WasReadInParts(sum, own.since))) return true;
        }
    }
    return false;
}

bool Witness::IsAllTold() const {
    for (std::size_t i = 0; i < gains_.size(); ++i)
        if (!WasTold(i)) return false;
    return true;
}

std::vector<std::string> Witness::Doubts(bool isHome) {
    for (std::size_t i = 0; isHome && i < gains_.size(); ++i)
        if (!WasTold(i))
            doubts_.push_back(
                fmt::format("{} comes, and nothing told of it: {}", NameOf(gains_[i].currency), gains_[i].amount));
    if (isHome) gains_.clear(), forgotten_.clear();
    CompareRatings();
    return std::exchange(doubts_, {});
}

void Witness::Forget() {
    std::ranges::move(gains_, std::back_inserter(forgotten_));
    gains_.clear(), doubts_.clear(), onStage_.clear();
}
