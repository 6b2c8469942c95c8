#include "characters/Outfits.h"

#include <algorithm>
#include <map>

#include "characters/OutfitIds.h"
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

std::vector<std::string> Outfits::WhoHas(eCharOutFitIDs outfit) {
    std::vector<std::string> names;
    for (auto& [name, outfits] : Wardrobe::Get().robots)
        if (std::ranges::count(outfits, outfit)) names.push_back(name);
    return names;
}

std::string Outfits::EndingOf(std::string_view prefab, eCharOutFitIDs outfit) {
    if (outfit == eCharOutFitIDs::None || !std::ranges::count(Outfits::Of(prefab), outfit)) return "";
    auto& all = Wardrobe::Get().outfits;
    return "+" + std::ranges::find(all, outfit, [](auto& entry) { return entry.second; })->first;
}

std::string Outfits::LookOf(const std::string& prefab, eCharOutFitIDs outfit) {
    return prefab + EndingOf(prefab, outfit);
}
