#pragma once
#include <cstddef>
#include <string>
#include <string_view>

// The OpenGL context can be closed and opened again, which makes all handles invalid. So each owner of a handle also
// stores the epoch (the context's number), and creates the object again when the epoch has changed.
namespace engine::gl {

unsigned Epoch();  // 0 without a context
void Opened();
void Closed();

enum class Kind { Texture, Buffer, VertexArray, Framebuffer, Renderbuffer, Program };
void DeleteLater(Kind kind, unsigned handle, unsigned epoch);
void DeleteNow();

// Logs errors and returns 0 if the program can't be compiled.
unsigned Program(std::string_view name, const std::string& vertex, const std::string& fragment);
std::string Constant(const char* name, bool value);
struct Tally {
    int passes = 0;
    std::size_t targetBytes = 0, textureBytes = 0;
};
Tally& TheTally();

int Place(unsigned program, const char* uniform);

}  // namespace engine::gl
