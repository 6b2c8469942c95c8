#include "alliance/AllianceRating.h"

#include <cmath>

#include "engine/base/Text.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_AsyncClanMembers.h"
#include "online/clan/QV_AsyncClanWallet.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanProfileScores.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "online/service/QV_SignedIn.h"
#include "save/ProfileSelectData.h"

static constexpr const char* UpdateAllianceRating = "##UAR##";  // the lock's key, and the tag of all that belongs to it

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

// Those that the service has otherwise, or nothing.
static TextMap Outdated() {
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    TextMap scores;
    if (!clan) return scores;
    auto [rating, prestige] = AllianceRating::Of(*clan);
    if (rating > 0 && rating != std::trunc(clan->profileScores->hp)) scores["hp"] = NumberText(rating);
    if (prestige > 0 && prestige != std::trunc(clan->profileScores->x13)) scores["x13"] = NumberText(prestige);
    return scores;
}

AllianceRating::AllianceRating() {
    using Text = const std::string&;
    auto release = [](Text tag) {
        if (tag == UpdateAllianceRating) QV_AsyncClanData::Instance->ReleaseLock(tag, true, tag);
    };
    QV_AsyncClanMembers::OnClanListMembersSuccessEvent.Add(this, [](Ptr<QV_Clan> clan, const List<QV_User>&, Text) {
        constexpr int Seconds = 40;
        if (clan == QV_SignedIn::Clan() && !Outdated().empty())
            QV_AsyncClanData::Instance->AcquireLock(UpdateAllianceRating, Seconds, UpdateAllianceRating);
    });
    QV_AsyncClanData::OnAcquireClanLockSuccessEvent.Add(this, [release](Ptr<QV_ClanLock>, Text key, Text tag) {
        if (key != UpdateAllianceRating) return;
        if (TextMap scores = Outdated(); scores.empty()) release(tag);
        else QV_AsyncClanWallet::Instance->UpdateClanProfileScores(scores, "", tag);
    });
    QV_AsyncClanWallet::OnUpdateClanProfileScoresSuccessEvent.Add(
        this, [release](Ptr<QV_ClanProfileScores>, Text tag) { release(tag); });
    QV_AsyncClanWallet::OnUpdateClanProfileScoresFailureEvent.Add(this,
                                                                  [release](int, Text, Text tag) { release(tag); });
}
