/*
 * Packs alliance news into the two strings of a clan activity, a tag and a text, and unpacks them
 * again. Post sends what Tag and Text build, and Read takes the same strings apart, so both sides
 * must agree on the separators "~" and "^" and on the order of the fields. EventPhases turns the
 * share of time left into the phase to announce.
 */
#include "alliance/AllianceMessage.h"

#include <algorithm>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/backend/Ask.h"
#include "online/clan/ClanActivityCalls.h"
#include "online/service/KeptCalls.h"

std::string AllianceMessage::Tag() const {
    std::string kind = std::to_string(Number(state));
    return league.empty() ? kind : kind + "~" + league;
}

std::string AllianceMessage::Text() const {
    std::vector<std::string> safe = fields;
    // Read would split a field at an inner "^" and shift the fields after it, so it becomes a
    // space.
    for (std::string& field : safe) field = engine::Replace(field, "^", " ");
    return engine::Join(safe, "^");
}

AllianceMessage AllianceMessage::Read(const std::string& tag, const std::string& text) {
    std::vector<std::string> about = Split(tag, '~');
    return {ParseEnum(about[0], eAllianceActivityCustomMessageState::NONE), about.size() > 1 ? about[1] : "",
            Split(text, '^')};
}

// The connection may be lost during a fight. So news about its end is kept until the service has answered.
[[maybe_unused]] static const bool isKnown = KeptCalls::Learn<PostClanActivity>();
void AllianceMessage::Post() const {
    using enum eAllianceActivityCustomMessageState;
    auto news = PostClanActivity::Own(ActivityType::CLAN_CUSTOM_MSG, Text(), Tag());
    constexpr eAllianceActivityCustomMessageState ofFights[] = {FIGHT_END, TARGET_BEATEN, WAR_PLACE, WAR_MAP};
    bool isOfFight = std::ranges::count(ofFights, state) > 0;
    isOfFight ? KeptCalls::Own().Ask(news) : AskService(news);
}

const std::string& AllianceMessage::operator[](std::size_t field) const {
    static const std::string none;
    // The empty string is static because a reference to it is returned.
    return field < fields.size() ? fields[field] : none;
}

eAllianceActivityCustomMessageState EventPhases::Of(bool isSeason, double left) {
    using enum eAllianceActivityCustomMessageState;
    if (left <= 0) return NONE;
    // A season with 0.8 left gives its start, 0.6 gives NONE and 0.4 its half; a normal event at
    // 0.6 is still at its start.
    if (left > (isSeason ? 0.75 : 0.5)) return isSeason ? SEASON_EVENT_START : NORMAL_EVENT_START;
    if (left < 0.25) return isSeason ? SEASON_EVENT_END_SOON : NORMAL_EVENT_END_SOON;
    if (left > 0.25 && left < 0.5) return isSeason ? SEASON_EVENT_HALF : NORMAL_EVENT_HALF;
    return NONE;
}

EventPhases::Told EventPhases::Read(const std::string* shared) {
    return shared ? engine::FromJson<Told>(*shared).Or({}) : Told();
}
