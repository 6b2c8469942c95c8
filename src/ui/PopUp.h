#pragma once
#include <string>
#include <string_view>

#include "engine/base/Event.h"

// Plain questions by their names, which answer with a word: "ok", "yes" or "no"; "escape" for the back key. They wait
// in the one queue of popups, so that two never lie on each other, and each press closes them, the back key too.
class PopUp {
public:
    static constexpr std::string_view OK = "okpopup", Yes_NO = "yesnopopup";
    static void Show(std::string_view name, const std::string& text,
                     Callback<const std::string& /*command*/> OnCommand);
};
