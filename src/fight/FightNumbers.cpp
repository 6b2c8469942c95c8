#include "fight/FightNumbers.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"

float ConvertToFloat(const std::string& text) {
    const std::optional<double> number = engine::ReadDouble(text);
    if (!number) Log::Warn("Fight", "\"{}\" is no number", text);
    return float(number.value_or(0));
}
