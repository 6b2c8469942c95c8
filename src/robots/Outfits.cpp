#include "robots/Outfits.h"

#include <algorithm>
#include <map>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/resources/Resources.h"
#include "engine/widgets/LineText.h"
#include "robots/OutfitIds.h"

namespace {

ENUM(OutfitNames, None, OutFit_1, OutFit_2, OutFit_3, OutFit_4, OutFit_5, OutFit_6, OutFit_7, OutFit_8, OutFit_9,
     OutFit_10, OutFit_11, OutFit_12, OutFit_13, OutFit_14, OutFit_15, OutFit_16, OutFit_17, OutFit_18, OutFit_19,
     OutFit_20, OutFit_21, OutFit_22, OutFit_23, OutFit_24, OutFit_25, OutFit_26, OutFit_27, OutFit_28, OutFit_29,
     OutFit_30, OutFit_31, OutFit_32, Max)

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

const engine::EnumTable& EnumTableOf(eCharOutFitIDs) { return EnumTableOf(OutfitNames()); }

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

eCharOutFitIDs Outfits::OtherThan(std::string_view prefab, eCharOutFitIDs worn) {
    auto outfits = Of(prefab);
    return outfits.empty() ? worn : worn == outfits.back() ? outfits.front() : outfits.back();
}
