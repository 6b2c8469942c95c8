#include "ui/UISounds.h"

Event<const std::string&, bool> UISounds::OnPlay;
Event<const std::string&> UISounds::OnStop;
