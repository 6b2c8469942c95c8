#pragma once
#include "engine/base/Event.h"

enum class eTutorial : int;

struct LessonEvents {
    static inline Event<eTutorial> OnLessonBegins;  // in the menu
};
