#pragma once
#include <string>
#include <string_view>

#include "engine/base/Enum.h"

// How much detail the machine can draw, from 0 to 6.
class QualityLevel {
public:
    MEMBER_ENUM(EQuality, ELowLOD, EMedLOD_NoPP, ELowLOD_LowPP, EMedLOD_LowPP, EHighLOD_LowPP, EHighLOD_HighPP,
                EHighLOD_HighPP_HIGH_SCALE)
    static constexpr int m_iShaderLowLOD = 200, m_iShaderMedLOD = 300, m_iShaderHighLOD = 500;

    struct Machine {
        std::string chip;
        int memory = 8192, screenHeight = 1080;  // megabytes, pixels
    };
    static Machine ThisMachine();

    static void Initialize() { Initialize(ThisMachine()); }
    static void Initialize(const Machine& machine);
    static void AdjustQualitySettings();  // applies a changed `m_iQualityLevel`
    // The level for a graphics card with this name, which must be in lower case. Considers nothing else of the machine.
    static int GetQualityLevel(std::string_view a_name);

    static bool m_bDisableVFX;
    static bool m_bIsMali, m_bIsTegra;
    static int m_iQualityLevel;
    static int m_iShaderLODLevel;
};
