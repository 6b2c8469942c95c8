#include "core/CharacterTypes.h"

namespace {

// The numbers are stored in save files, and the names are parts of resource paths and localisation keys.
ENUM(RobotNames, None = -1, Karvanth, Gravecaller, Marshal, Solmadd, Dioscur, Zada, UNIT_K7R, Dazuvaz, Tavro, Ruzude,
     Bulwark, Gourd_Helm, Nokturn, Falkonet, Kolos90, Rustfiend, Hopsy, Cudgel, Proclaim, Synthar_VV, Ace55, Wyrmcrest,
     Krillo, Convulsor, K41, The_Crow, Orbita2, Lanfeng, Selenko, Rebeldor, Platzhalter = 33, MAX = 68)

#define SAME_NUMBER(Name) static_assert(Number(eCharacterNames::Name) == Number(RobotNames::Name));
SAME_NUMBER(Karvanth)
SAME_NUMBER(Gravecaller)
SAME_NUMBER(Zada)
SAME_NUMBER(UNIT_K7R)
SAME_NUMBER(Tavro)
SAME_NUMBER(Ruzude)
SAME_NUMBER(Bulwark)
SAME_NUMBER(Gourd_Helm)
SAME_NUMBER(Kolos90)
SAME_NUMBER(Hopsy)
SAME_NUMBER(Cudgel)
SAME_NUMBER(Synthar_VV)
SAME_NUMBER(Ace55)
SAME_NUMBER(Krillo)
SAME_NUMBER(Platzhalter)
SAME_NUMBER(MAX)

}  // namespace

const engine::EnumTable& EnumTableOf(eCharacterNames) { return EnumTableOf(RobotNames()); }
