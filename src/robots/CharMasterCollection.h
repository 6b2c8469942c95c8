#pragma once
#include <string>
#include <vector>

#include "robots/CharacterDetails.h"

enum class eCharacterNames : int;
enum class eRarity : int;

// The catalogue of all robots, with an entry for each rarity of a robot. Callers must not change an entry, only copies.
class CharMasterCollection {
public:
    static constexpr const char* AssetPath = "08_CharacterDataAssets/CharMasterCollection";
    using Robot = Ptr<CharacterDetails>;
    using Names = std::vector<eCharacterNames>;

    CharMasterCollection() = default;
    CharMasterCollection(const CharMasterCollection&) = delete;
    ~CharMasterCollection();
    static CharMasterCollection& Instance();

    void Initialize();
    void Add(Robot robot);

    std::vector<Robot> m_CharCollection;
    OrderedMap<std::string, Robot> m_characterDict;

    Robot GetCharacter(eCharacterNames name, eRarity rarity, bool createNew = false) const;
    bool GetCharacterValid(eCharacterNames name, eRarity rarity) const;
    Robot GetCharacterByCharacterName(eCharacterNames name) const;
    std::string GetNameDisplay(eCharacterNames name) const;
    eCharacterNames GetActualCharacterNameEnum(eCharacterNames name) const;
    eCharacterNames GetActualCharacterNameEnum(eCharacterNames name, eRarity rarity) const;
    Robot GetCharacterOfLowestRarity(eCharacterNames name, bool createNew, bool excludeDisabled) const;
    Robot GetCharacterOfLowestRarityForSynergy(eCharacterNames baseName, bool excludeDisabled) const;
    eRarity GetLowestRarityForID(eCharacterNames name) const;
    eRarity GetMaxRarityForWhichCharEnabled(bool isMale) const;
    static bool IsInPlay(const CharacterDetails& robot);  // neither retired nor the placeholder
    float StrongestRating() const;                        // highest `m_MaxCharRating` of all entries

    Robot GetRandomCharacterByRarity(eRarity rarity, const Names& exclude = {}) const;

private:
    void AddClassSynergies();
    template <class Test>
    Robot Lowest(Test test) const;
    template <class Test>
    Robot DrawCopy(Test test) const;

    static CharMasterCollection* current_;
};
