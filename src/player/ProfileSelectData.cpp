#include "player/ProfileSelectData.h"

#include "core/CharacterTypes.h"
#include "core/ShowTypes.h"
#include "engine/base/Text.h"

// The outfit comes last, because older versions don't know that field.
std::string ProfileSelectData::Pack() const {
    std::string text =
        fmt::format("{}|{}|{}|{},{}|{}|{}|{}|{}", m_playerLevel, m_goldCurrency, m_characterCount,
                    Number(m_bestCharacter.ID), Number(m_bestCharacter.Rarity), Number(m_TeamSelectShowType),
                    m_prestige, m_numCharactersUsedForPrestige, m_sumCharacterRatingForPrestige);
    return Number(m_bestCharacter.Outfit) > 0 ? text + fmt::format("|{}", Number(m_bestCharacter.Outfit)) : text;
}

void ProfileSelectData::Load(std::string_view text) {
    if (text.empty()) return;
    std::vector<std::string> fields = Split(text, '|');
    auto field = [&](std::size_t index) { return index < fields.size() ? fields[index] : std::string(); };
    m_playerLevel = ParseInt(field(0), m_playerLevel);
    m_goldCurrency = ParseLong(field(1), m_goldCurrency);
    m_characterCount = ParseInt(field(2), m_characterCount);
    if (auto best = Split(field(3), ','); best.size() == 2)
        m_bestCharacter = {ParseEnum(best[0], eCharacterNames::None), ParseEnum(best[1], eRarity::NONE),
                           ParseEnum(field(8), eCharOutFitIDs::None)};
    m_TeamSelectShowType = ParseEnum(field(4), m_TeamSelectShowType);
    m_prestige = ParseInt(field(5), m_prestige);
    m_numCharactersUsedForPrestige = ParseInt(field(6), m_numCharactersUsedForPrestige);
    m_sumCharacterRatingForPrestige = ParseLong(field(7), m_sumCharacterRatingForPrestige);
}
