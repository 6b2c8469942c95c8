/*
 * Builds a user's public scores, either from the user's names and location or from JSON, and gives
 * them out again as JSON or one by one under their field names.
 */
#include "online/records/QV_ProfileScores.h"

#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/records/QV_User.h"

Ptr<QV_ProfileScores> QV_ProfileScores::Create(const QV_User& user) {
    auto scores = Make<QV_ProfileScores>();
    scores->userName = user.userName, scores->name = user.name, scores->country = user.country;
    scores->latitude = user.latitude, scores->longitude = user.longitude;
    scores->loggedInOn = NumberText(GameClock::Seconds());
    return scores;
}
Ptr<QV_ProfileScores> QV_ProfileScores::Create(const std::string& json) {
    auto scores = Make<QV_ProfileScores>();
    if (json.empty() || !ReadJson(json, *scores)) return nullptr;
    // Overrides whatever the text said, so the flag stays false for scores that were read, too.
    scores->IsClanBased = false;
    return scores;
}

std::optional<double> QV_ProfileScores::Find(std::string_view name) const {
    std::optional<double> found;
    engine::ForEachField(*this, [&](std::string_view field, const auto& member) {
        // Texts are left out at compile time, as they have no conversion to double. With rank 5,
        // Find("rank") gives 5.0, while Find("country") gives nothing, just like an unknown name.
        if constexpr (std::is_arithmetic_v<std::remove_cvref_t<decltype(member)>>)
            if (field == name) found = double(member);
    });
    return found;
}

std::string QV_ProfileScores::ToJson() const { return PrintJson(*this); }
