#include "alliance/SlotData.h"
#include "core/TextRecord.h"

std::string AllianceCharData::Pack() const { return TextRecord::PackFields(*this, "1;") + "1;"; }
void AllianceCharData::Load(std::string_view text) { TextRecord::ReadFields(text, *this, "1;"); }

std::string MemberContribution::Pack() const { return TextRecord::PackFields(*this, "2;") + "2;"; }
void MemberContribution::Load(std::string_view text) { TextRecord::ReadFields(text, *this, "2;"); }

std::string SlotData::Pack() const {
    std::string members;
    for (const auto& member : memberList) members += member.Pack() + "3;";
    std::string text;
    for (const auto& field : {TextRecord::Escape(ownedby), NumberText(Number(status)), baseCharacter.Pack(),
                              resultantCharacter.Pack(), members, NumberText(basefactor)})
        text += field + "33;";
    return text;
}

void SlotData::Load(std::string_view text) {
    std::vector<std::string> fields = Split(text, "33;");
    if (fields.size() < 5) return;
    ownedby = TextRecord::Unescape(fields[0]);
    status = ParseEnum(fields[1], status);
    baseCharacter.Load(fields[2]);
    resultantCharacter.Load(fields[3]);
    memberList.clear();
    for (const auto& member : Split(fields[4], "3;"))
        if (!member.empty()) memberList.emplace_back().Load(member);
    if (fields.size() > 5) basefactor = ParseInt(fields[5], basefactor);
}
