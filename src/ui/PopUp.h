#pragma once
#include <string>
#include <string_view>

#include "engine/base/Event.h"

// Simple questions. The answer is a word: "ok", "yes" or "no", or "escape" for the back key.
class PopUp {
public:
    static constexpr std::string_view OK = "okpopup", Yes_NO = "yesnopopup";
    static void Show(std::string_view name, const std::string& text,
                     Callback<const std::string& /*command*/> OnCommand);
};
