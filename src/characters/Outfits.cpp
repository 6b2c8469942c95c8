#include "characters/Outfits.h"

#include <map>

#include "characters/CharacterDetails.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/resources/Resources.h"
#include "engine/widgets/LineText.h"

namespace {

struct Wardrobe {
    std::map<std::string, eCharOutFitIDs, std::less<>> outfits;
    std::map<std::string, std::vector<eCharOutFitIDs>, std::less<>> robots;

    Wardrobe() {
        for (const engine::TextLine& line : engine::ReadLines(Resources::Text("outfits/wardrobe"))) {
            if (line.Word(0) == "outfit") {
                outfits[line.Word(2)] = eCharOutFitIDs(ParseInt(line.Word(1)));
                continue;
            }
            for (std::size_t i = 1; i < line.words.size(); ++i)
                if (auto known = outfits.find(line.Word(i)); known != outfits.end())
                    robots[line.Word(0)].push_back(known->second);
                else Log::Error("Outfits", "wardrobe.txt, line {}: {}", line.number, line.Word(i));
        }
    }
    static const Wardrobe& Get() {
        static const Wardrobe wardrobe;
        return wardrobe;
    }
};

}  // namespace

std::vector<eCharOutFitIDs> Outfits::Of(std::string_view prefab) {
    auto found = Wardrobe::Get().robots.find(prefab);
    return found == Wardrobe::Get().robots.end() ? std::vector<eCharOutFitIDs>() : found->second;
}

std::string Outfits::NameOf(eCharOutFitIDs outfit) {
    for (auto& [name, id] : Wardrobe::Get().outfits)
        if (id == outfit) return name;
    return "";
}

std::string Outfits::LookOf(const CharacterDetails& robot) {
    return LookOf(robot.m_prefabName, robot.m_eAppliedOutFit);
}

std::string Outfits::LookOf(const std::string& prefab, eCharOutFitIDs outfit) {
    std::string name = NameOf(outfit);
    return name.empty() ? prefab : prefab + "+" + name;
}
