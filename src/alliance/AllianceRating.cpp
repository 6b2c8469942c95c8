#include "alliance/AllianceRating.h"

#include <cmath>

#include "alliance/economy/AllianceBoostManager.h"
#include "engine/base/Text.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanMembership.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanProfileScores.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "player/ProfileSelectData.h"
#include "progression/PlayerProfileData.h"

static constexpr const char* Lock = "##UAR##";

AllianceRating::Numbers AllianceRating::Of(const QV_Clan& clan) {
    Numbers numbers;
    std::int64_t strength = 0, robots = 0;
    for (auto& member : clan.members) {
        if (member->profileScores) numbers.rating += member->profileScores->hp;
        ProfileSelectData best;
        best.Load(member->customData);
        strength += best.m_sumCharacterRatingForPrestige, robots += best.m_numCharactersUsedForPrestige;
    }
    numbers.rating = std::trunc(numbers.rating);
    numbers.prestige = robots > 0 ? double(strength / robots) : 0;
    return numbers;
}

static TextMap Outdated() {
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    TextMap scores;
    if (!clan) return scores;
    auto [rating, prestige] = AllianceRating::Of(*clan);
    if (rating > 0 && rating != std::trunc(clan->profileScores->hp)) scores["hp"] = NumberText(rating);
    if (prestige > 0 && prestige != std::trunc(clan->profileScores->x13)) scores["x13"] = NumberText(prestige);
    double multiplier = AllianceBoostManager::AllianceMultiplier();
    if (clan->isDataKnown && multiplier != clan->profileScores->e1) scores["e1"] = NumberText(multiplier);
    return scores;
}

std::int64_t AllianceRating::LoyaltyOf(const QV_User& user) {
    if (user.IsMatched(QV_SignedIn::userName)) return PlayerProfileData::Mine->allianceLoyaltyEarnedForAlliance;
    PlayerProfileData profile;
    profile.Load(user.extras);
    return profile.allianceLoyaltyEarnedForAlliance;
}

AllianceRating::AllianceRating() {
    for (auto* event : {&ClanMembership::OnClanMembersEvent, &AllianceBoostManager::OnMultiplierChanged})
        event->Add(this, [this] {
            if (!Outdated().empty()) Update();
        });
}

void AllianceRating::Update() {
    constexpr int Seconds = 40;
    AskService(AcquireClanLock::Own(Lock, Seconds),
               {this, [this](auto& lock) {
                    if (!lock) return;
                    TextMap scores = Outdated();
                    if (scores.empty()) return QV_AsyncClanData::ReleaseLock(Lock);
                    AskService(UpdateClanProfileScores::Own(scores),
                               {this, [](auto&) { QV_AsyncClanData::ReleaseLock(Lock); }});
                }});
}
