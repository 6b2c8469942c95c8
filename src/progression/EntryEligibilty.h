#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Fields.h"

class CharacterDetails;
class Team;
enum class eCharacterColors : int;
enum class eCharacterNames : int;
enum class eFightGender : int;
enum class eMoveGender : int;
enum class eRarity : int;
enum class eShowType : int;

// Which robots a node lets in. A rule whose list is empty asks for nothing.
class EntryEligibilty {
public:
    using Squad = std::vector<Ptr<CharacterDetails>>;

    std::vector<eRarity> rarityList;
    std::vector<eRarity> overDriveList;  // overdriven robots of these rarities
    std::vector<eCharacterColors> colorList;
    std::vector<eShowType> showTypeList;
    std::vector<eCharacterNames> characterList;
    bool bMatchExactCharacter = false;    // else a variant counts as its base robot
    std::vector<eMoveGender> moveGender;  // the first counts
    FIELDS(rarityList, overDriveList, colorList, showTypeList, characterList, bMatchExactCharacter, moveGender)

    bool GetValid() const;  // there is any rule
    // Null when there are no rules: all may come.
    static const EntryEligibilty* Of(const EntryEligibilty* rules) {
        return rules && rules->GetValid() ? rules : nullptr;
    }
    bool GetEligible(const Ptr<CharacterDetails>& robot) const;  // meets every rule
    bool SendHome(Team& team) const;                             // who doesn't; false: nobody
    // The squad has somebody for each rule; else `info` says what is missing. A gate words it in another way.
    bool GetEligible(const Squad& squad, bool gate, std::string& info) const;
    // Somebody of that gender in it meets every rule: who meets only some may not fight there, and the player would
    // have paid for the way in vain. Else `info` says what is wanted.
    bool GetEligibleForFight(const Squad& squad, eFightGender gender, std::string& info) const;
    std::vector<std::string> GetRules(bool gate, bool matchExactCharacter) const;  // each in words
    std::string GetEligibilityInfo(bool gate, bool matchExactCharacter) const;     // the first of them

    void LoadEntryData(std::string_view data);  // adds to the lists
    std::string PackEntryData() const;

private:
    bool Listed(const CharacterDetails& robot) const;
    std::string GetFightInfo(const Squad& squad, eFightGender gender) const;  // the first rule that it breaks
};
