#include "progression/versus/VersusSearch.h"

#include <algorithm>

#include "config/GameSwitches.h"
#include "config/GameVariables.h"
#include "engine/base/Text.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/frontend/AsyncMatchMaking.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/records/SavedDataCalls.h"
#include "online/service/QV_AsyncSearch.h"
#include "player/AsyncProfileScores.h"
#include "player/PlayerData.h"
#include "progression/events/EventData.h"
#include "progression/events/ModeData.h"
#include "progression/versus/BotNames.h"
#include "progression/versus/VersusBout.h"
#include "robots/CharacterDetails.h"

static bool IsReserved(const QV_User& user) { return user.userName.starts_with("Bot_VEXA"); }

void VersusSearch::Begin(const VersusBout& bout, bool isDeathSquad) {
    Cancel();
    summary_.clear();
    user_ = {};
    isBotAsked_ = isUnknown_ = false;
    state_ = State::Running;
    isNamed_ = !bout.wanted.empty();
    if (isNamed_) return AskForNamed(bout.wanted);
    if (isDeathSquad) {  // far stronger robots always come from a bot, whatever the developers' switch for bots says
        isBotAsked_ = true;
        return AskFor(BotNames::Opponent());
    }
    TextMap query = Query(bout);
    if (query.empty()) return TakeBot();
    AsyncMatchMaking::Instance->FindMatch(5, query, {this, &VersusSearch::OnFound});
}
void VersusSearch::AskFor(const std::string& userName) {
    AskService(GetProfile::Of(userName),
               {this, [this](auto& user) { user ? OnFound(*user) : void(state_ = State::Failed); }});
}

// Players may show another name than their user name, so both are tried.
void VersusSearch::AskForNamed(const std::string& name) {
    auto choose = [this](const std::optional<List<QV_User>>& users) {
        if (!users) return void(state_ = State::Failed);
        auto user = std::ranges::find_if_not(*users, [](auto& one) { return IsReserved(*one); });
        isUnknown_ = user == users->end();
        isUnknown_ ? void(state_ = State::Failed) : AskFor((*user)->userName);
    };
    AskService(GetProfile::Of(name), {this, [=, this](auto& user) {
                                          if (user) return OnFound(*user);
                                          if (!user.IsRefused()) return void(state_ = State::Failed);
                                          QV_AsyncSearch::Instance->SearchUsers(name, {this, choose});
                                      }});
}

void VersusSearch::OnFound(Ptr<QV_User> user) {
    if (!user || IsReserved(*user)) return TakeBot(bool(user));
    if (QV_SignedIn::Player()->IsMatched(user->userName)) {
        isUnknown_ = isNamed_, state_ = State::Failed;
        return;
    }
    user_ = user;
    if (user->bIsBot) return void(state_ = State::Found);
    // A bot may replace the player who was found, if that player's robots can't be read or don't make a team.
    auto read = [this](auto& saved) {
        summary_ = saved && !saved->states.empty() ? saved->states[0].value : "";
        if (summary_.empty()) return TakeBot();
        VersusBout::Current().HasTeam(summary_) ? void(state_ = State::Found) : TakeBot(true);
    };
    AskService(GetSavedData{{"username", user->userName}, {"summary"}}, {this, read});
}

// Takes a bot as the opponent, or the player who was asked for by name. `isExchange` means that a player was found but
// can't be used. Then a bot may come even if the developers have switched bots off.
void VersusSearch::TakeBot(bool isExchange) {
    if (isNamed_ && user_) return void(state_ = State::Found);
    const bool mayCome = isExchange || GameSwitches::Now().m_LocalDummyBotsInVS == 1;
    if (isNamed_ || std::exchange(isBotAsked_, true) || !mayCome) {
        state_ = State::Failed;
        return;
    }
    summary_.clear();  // the data of the player whom the bot replaces
    AskFor(BotNames::Opponent());
}

namespace {

struct MatchRule {
    bool isTag, isMale;
    const char *set, *id;
};
constexpr MatchRule Rules[] = {{false, true, "single", "12"},
                               {false, false, "single_female", "29"},
                               {true, true, "VersusTrail", "9"},
                               {true, false, "VersusTrialFemale", "46"}};

// The search compares players by the average strength of their robots with this rarity.
eRarity RarityOf(const VersusBout& bout, const VersusOpponents::Robots& squad) {
    if (!bout.event) return squad[0]->m_characterRarity;
    eRarity rarity = eRarity::STAR_1;
    auto take = [&](eRarity other) {
        if (other != eRarity::HERO) rarity = std::max(rarity, other);
    };
    if (bout.event->modeData)
        for (eRarity allowed : bout.event->modeData->rarityList) take(allowed);
    if (PlayerData::Instance->DoesContainCharacterWithRarity(rarity)) return rarity;
    rarity = eRarity::STAR_1;
    for (const auto& robot : squad) take(robot->m_characterRarity);
    return rarity;
}

}  // namespace

// The numbers have the digits of a float for a single robot and for rivals, and those of a double for an event's team.
template <class Number>
static TextMap QueryOf(const char* set, const char* id, const std::string& from, const std::string& in, Number value,
                       Number part) {
    return {{"rule_set", set},
            {"override_rule_id", id},
            {"src_field", from},
            {"target_field", in},
            {"src_val", NumberText(value)},
            {"target_range",
             fmt::format("[\"{}\",\"{}\"]", NumberText(value - value * part), NumberText(value + value * part))}};
}

TextMap VersusSearch::Query(const VersusBout& bout) {
    const GameVariables& rules = GameVariables::Instance();
    if (bout.mode == eVersusMode::RIVALS)
        return QueryOf("rivals", "15", "x6", "x7", PlayerData::Instance->GetTotalTopCharacterRating(bout.Places()),
                       rules.m_PvP_Rivals_Config.PlayerMatchMakingVariations);
    auto squad = bout.Squad();
    bool isMale = squad[0]->m_IsMale, isTag = bool(bout.event);
    if (!std::ranges::all_of(squad, [=](auto& robot) { return robot->m_IsMale == isMale; })) return {};
    auto rule = std::ranges::find_if(Rules, [=](auto& row) { return row.isTag == isTag && row.isMale == isMale; });
    eRarity rarity = RarityOf(bout, squad);
    std::string field = AsyncProfileScores::GetProfileScoreVarForAvgRarity(rarity, isMale);
    const double value = PlayerData::Instance->GetAverageCharacterRating(rarity, isMale);
    if (!isTag)
        return QueryOf(rule->set, rule->id, field, field, float(value),
                       rules.m_PvP_1v1_Config.PlayerMatchMakingVariations);
    TextMap query = QueryOf(rule->set, rule->id, field, field, value, double(0.2f));
    const int places = bout.event->m_TagPlayerCount;
    if (places < 2 || places > 3)  // all other team sizes have the same rule
        query.erase("rule_set"), query["override_rule_id"] = "6";
    return query;
}
