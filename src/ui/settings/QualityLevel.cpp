#include "ui/settings/QualityLevel.h"

#include <unistd.h>

#include <algorithm>
#include <span>

#include "engine/base/Text.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"

bool QualityLevel::m_bDisableVFX = false, QualityLevel::m_bIsMali = false, QualityLevel::m_bIsTegra = false;
int QualityLevel::m_iQualityLevel = 6, QualityLevel::m_iShaderLODLevel = 1000;

namespace {

// The quality level for the models of a chip family, up to and including this model.
struct Chip {
    int model, level;
};
constexpr Chip adreno[] = {{200, 0}, {205, 0}, {220, 0}, {225, 0}, {302, 0}, {305, 0}, {306, 0}, {320, 0}, {330, 0},
                           {405, 0}, {420, 5}, {430, 5}, {506, 3}, {510, 5}, {520, 5}, {530, 5}, {540, 5}, {610, 6},
                           {612, 6}, {615, 6}, {616, 6}, {618, 6}, {620, 6}, {630, 6}, {640, 6}};
constexpr Chip mali[] = {{31, 6},  {51, 6},  {52, 6},  {71, 6},  {72, 6},  {76, 6},  {400, 0}, {450, 0}, {610, 0},
                         {628, 3}, {710, 0}, {720, 0}, {759, 5}, {760, 5}, {800, 0}, {830, 3}, {860, 5}, {880, 5}};
constexpr Chip powerVR[] = {{520, 0}, {530, 0}, {531, 0}, {535, 0}, {540, 0},
                            {543, 0}, {544, 0}, {545, 0}, {554, 0}, {600, 5}};
constexpr Chip tegra[] = {{2, 0}, {3, 0}, {4, 1}};

// Takes the first entry whose model number is at least that in the name, or else the last one. Without a number in the
// name, takes the first one.
int LevelOf(std::string_view name, std::span<const Chip> family) {
    std::size_t start = name.find_first_of("0123456789");
    if (start == name.npos) return family.front().level;
    std::size_t end = name.find_first_not_of("0123456789", start);
    int model = ParseInt(name.substr(start, end == name.npos ? end : end - start), -1);
    auto found = std::ranges::find_if(family, [model](const Chip& chip) { return chip.model >= model; });
    return (found == family.end() ? family.back() : *found).level;
}

bool Has(std::string_view name, std::initializer_list<std::string_view> words) {
    return std::ranges::any_of(words, [&](std::string_view word) { return name.find(word) != name.npos; });
}

}  // namespace

QualityLevel::Machine QualityLevel::ThisMachine() {
    Machine machine;
    machine.chip = engine::Renderer::ChipName();
    machine.memory = int(double(sysconf(_SC_PHYS_PAGES)) * double(sysconf(_SC_PAGESIZE)) / (1 << 20));
    if (int height = engine::Window::ScreenHeight()) machine.screenHeight = height;
    return machine;
}

int QualityLevel::GetQualityLevel(std::string_view a_name) {
    m_bIsMali = m_bIsTegra = false;
    if (Has(a_name, {"adreno"})) return LevelOf(a_name, adreno);
    if (Has(a_name, {"sgx"})) return LevelOf(a_name, powerVR);
    if (Has(a_name, {"mali"})) {
        m_bIsMali = true;
        return LevelOf(a_name, mali);
    }
    if (Has(a_name, {"tegra"})) {
        m_bIsTegra = true;
        return LevelOf(a_name, tegra);
    }
    if (Has(a_name, {"intel"})) return 3;
    // Machines without a graphics card and old phones get 0. Chips that aren't named here get the highest level.
    return Has(a_name, {"llvmpipe", "softpipe", "software", "powervr"}) ? 0 : 6;
}

void QualityLevel::Initialize(const Machine& machine) {
    std::string name = ToLower(machine.chip);
    int level = GetQualityLevel(name);
    if (m_bIsTegra && machine.memory > 1500) level = 5;
    if (m_bIsMali && machine.memory <= 1999) level = 0;
    bool isStrongMali = Has(name, {"mali-g31", "mali-g51", "mali-g52", "mali-g71", "mali-g72", "mali-g76"});
    if (machine.screenHeight <= 699 && !isStrongMali) level = 0;
    m_iQualityLevel = level;
    AdjustQualitySettings();
}

void QualityLevel::AdjustQualitySettings() {
    int level = m_iQualityLevel;
    m_iShaderLODLevel = level == 0 || level == 2                 ? m_iShaderLowLOD
                        : level == 4 || level == 5 || level == 6 ? m_iShaderHighLOD
                                                                 : m_iShaderMedLOD;
    m_bDisableVFX = level <= 2;
}
