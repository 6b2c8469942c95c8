#include "config/GameVariables.h"

const GameVariables& GameVariables::Instance() {
    static const GameVariables shipped;
    return shipped;
}
