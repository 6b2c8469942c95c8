#include "progression/versus/BotNames.h"

#include <fmt/format.h>

#include <algorithm>

#include "config/PluginsManager.h"
#include "core/PerRun.h"
#include "engine/base/Random.h"

std::string BotNames::Next() {
    if (names_.empty()) {
        auto count =
            std::clamp<std::int64_t>(PluginsManager::GetVariableNumber(countVariable_, defaultCount_), 1, 10000);
        for (int n = 0; n < count; ++n) names_.push_back(fmt::format(fmt::runtime(pattern_), n));
        next_ = names_.size();
    }
    if (next_ == names_.size()) Random::Game.Shuffle(names_), next_ = 0;
    return names_[next_++];
}

std::string BotNames::Opponent() {
    static PerRun<BotNames> names(BotNames("MAX_BOT_NAME", 20, "Bot_{:02}"));
    return names.Next();
}
