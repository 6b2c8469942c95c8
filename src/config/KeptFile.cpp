#include "config/KeptFile.h"

#include <string>
#include <utility>

#include "config/GameVariableAPI.h"
#include "engine/scene/Loop.h"

static int run = 0, fetched = 0;
static void OnFileFetched(const std::string&) { ++fetched; }
[[maybe_unused]] static const bool hears =
    (GameVariableAPI::OnFileFetched.Add(&OnFileFetched), engine::OnReset([] { ++run; }), true);

bool KeptFile::IsOld() { return std::exchange(run_, run) != run && std::exchange(fetched_, fetched) != fetched; }
