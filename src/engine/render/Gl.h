#pragma once
#include <cstddef>
#include <string>
#include <string_view>

// What the sources of this folder share about the graphics context. The context may be lost and opened anew: whoever
// holds a handle keeps the epoch beside it, and makes the thing again when that has changed.
namespace engine::gl {

unsigned Epoch();  // 0 without a context
void Opened();
void Closed();  // every handle is void from now on

enum class Kind { Texture, Buffer, VertexArray, Framebuffer, Renderbuffer, Program };
void DeleteLater(Kind kind, unsigned handle, unsigned epoch);  // at any time, in any order
void DeleteNow();

// Logs what the compiler says and gives 0 when it fails.
unsigned Program(std::string_view name, const std::string& vertex, const std::string& fragment);
std::string Constant(const char* name, bool value);  // a line for the beginning of a program's text
// What the graphics chip has to do and to keep.
struct Tally {
    int passes = 0;
    std::size_t targetBytes = 0, textureBytes = 0;
};
Tally& TheTally();

int Place(unsigned program, const char* uniform);

}  // namespace engine::gl
