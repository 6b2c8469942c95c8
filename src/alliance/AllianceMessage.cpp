#include "alliance/AllianceMessage.h"

#include "engine/base/Json.h"
#include "engine/base/Text.h"

std::string AllianceMessage::Tag() const {
    std::string kind = std::to_string(Number(state));
    return league.empty() ? kind : kind + "~" + league;
}

std::string AllianceMessage::Text() const {
    std::vector<std::string> safe = fields;
    for (std::string& field : safe) field = engine::Replace(field, "^", " ");
    return engine::Join(safe, "^");
}

AllianceMessage AllianceMessage::Read(const std::string& tag, const std::string& text) {
    std::vector<std::string> about = Split(tag, '~');
    return {ParseEnum(about[0], eAllianceActivityCustomMessageState::NONE), about.size() > 1 ? about[1] : "",
            Split(text, '^')};
}

const std::string& AllianceMessage::operator[](std::size_t field) const {
    static const std::string none;
    return field < fields.size() ? fields[field] : none;
}

eAllianceActivityCustomMessageState EventPhases::Of(bool isSeason, double left) {
    using enum eAllianceActivityCustomMessageState;
    if (left <= 0) return NONE;
    if (left > (isSeason ? 0.75 : 0.5)) return isSeason ? SEASON_EVENT_START : NORMAL_EVENT_START;
    if (left < 0.25) return isSeason ? SEASON_EVENT_END_SOON : NORMAL_EVENT_END_SOON;
    if (left > 0.25 && left < 0.5) return isSeason ? SEASON_EVENT_HALF : NORMAL_EVENT_HALF;
    return NONE;
}

EventPhases::Told EventPhases::Read(const std::string* shared) {
    return shared ? engine::FromJson<Told>(*shared).Or({}) : Told();
}
