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

// Which robots may enter a node. An empty list means that there is no such rule.
class EntryEligibilty {
public:
    using Squad = std::vector<Ptr<CharacterDetails>>;

    std::vector<eRarity> rarityList;
    std::vector<eRarity> overDriveList;  // overdriven robots of these rarities
    std::vector<eCharacterColors> colorList;
    std::vector<eShowType> showTypeList;
    std::vector<eCharacterNames> characterList;
    bool bMatchExactCharacter = false;    // false: variants of the robots fit too
    std::vector<eMoveGender> moveGender;  // only the first counts
    FIELDS(rarityList, overDriveList, colorList, showTypeList, characterList, bMatchExactCharacter, moveGender)

    bool GetValid() const;  // there is at least one rule
    // Null if there are no rules, so that all robots may enter.
    static const EntryEligibilty* Of(const EntryEligibilty* rules) {
        return rules && rules->GetValid() ? rules : nullptr;
    }
    bool GetEligible(const Ptr<CharacterDetails>& robot) const;  // meets every rule
    bool SendHome(Team& team) const;  // removes robots that may not enter; false if all may stay
    // Whether the squad has a robot for each rule. If not, `info` says what is missing. `gate` selects the wording for
    // a node of the type GATE_NODE. If there is a rule about shows, the rules after it don't count.
    bool GetEligible(const Squad& squad, bool gate, std::string& info) const;
    // Whether one robot of that gender meets all rules. If not, `info` says what is missing.
    bool GetEligibleForFight(const Squad& squad, eFightGender gender, std::string& info) const;
    std::vector<std::string> GetRules(bool gate, bool matchExactCharacter) const;  // a text for each rule
    std::string GetEligibilityInfo(bool gate, bool matchExactCharacter) const;     // the text for the first rule

    void LoadEntryData(std::string_view data);  // adds the rules in the text to the lists
    std::string PackEntryData() const;
    void Saved(TextRecord::Fields& text);

private:
    bool Listed(const CharacterDetails& robot) const;
    // Text about the first rule that no robot of the squad meets. If some robot meets each rule, but none meets all,
    // lists all rules.
    std::string GetFightInfo(const Squad& squad, eFightGender gender) const;
};
