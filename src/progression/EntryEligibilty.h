#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/Saved.h"
#include "engine/base/Fields.h"

class CharacterDetails;
class Team;
enum class eCharacterColors : int;
enum class eCharacterNames : int;
enum class eFightGender : int;
enum class eMoveGender : int;
enum class eRarity : int;
enum class eShowType : int;

// Rules for the robots that may take part. An empty list sets no rule.
class EntryEligibilty {
public:
    using Squad = std::vector<Ptr<CharacterDetails>>;

    std::vector<eRarity> rarityList;
    std::vector<eRarity> overDriveList;  // overdriven robots of these rarities
    std::vector<eCharacterColors> colorList;
    std::vector<eShowType> showTypeList;
    std::vector<eCharacterNames> characterList;
    bool bMatchExactCharacter = false;    // false: variants of the robots fit too
    std::vector<eMoveGender> moveGender;  // only the first entry counts
    FIELDS(rarityList, overDriveList, colorList, showTypeList, characterList, bMatchExactCharacter, moveGender)

    bool GetValid() const;  // there is at least one rule
    // Null if there are no rules.
    static const EntryEligibilty* Of(const EntryEligibilty* rules) {
        return rules && rules->GetValid() ? rules : nullptr;
    }
    bool GetEligible(const Ptr<CharacterDetails>& robot) const;
    bool SendHome(Team& team) const;  // removes robots that may not enter; false if all may stay
    // Whether the squad as a whole meets the rules. If not, `info` says what is missing. `gate` selects the wording for
    // a node of the type GATE_NODE.
    bool GetEligible(const Squad& squad, bool gate, std::string& info) const;
    // Whether one robot of that gender meets all rules. If not, `info` says what is missing.
    bool GetEligibleForFight(const Squad& squad, eFightGender gender, std::string& info) const;
    std::vector<std::string> GetRules(bool gate, bool matchExactCharacter) const;
    std::string GetEligibilityInfo(bool gate, bool matchExactCharacter) const;  // the text for the first rule

    void LoadEntryData(std::string_view data);
    std::string PackEntryData() const;
    void Saved(TextRecord::Fields& text);

private:
    bool Listed(const CharacterDetails& robot) const;
    std::string GetFightInfo(const Squad& squad, eFightGender gender) const;
};
