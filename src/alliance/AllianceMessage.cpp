#include "alliance/AllianceMessage.h"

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
