#include "engine/render/Gl.h"

#include <epoxy/gl.h>

#include <vector>

#include "engine/base/Log.h"

namespace engine::gl {
namespace {

struct Dead {
    Kind kind;
    unsigned handle;
};
unsigned epoch = 0, lastEpoch = 0;
std::vector<Dead>& TheDead() {
    static auto* dead = new std::vector<Dead>;  // never destroyed, so that no texture outlives it
    return *dead;
}

unsigned Compile(std::string_view name, GLenum kind, const std::string& text) {
    std::string whole = "#version 330 core\n" + text;
    const char* source = whole.c_str();
    unsigned shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    int good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (!good) {
        char log[2000] = "";
        glGetShaderInfoLog(shader, sizeof log, nullptr, log);
        Log::Error("Renderer", "shader {}: {}", name, log);
    }
    return shader;
}

}  // namespace

Tally& TheTally() {
    static Tally tally;
    return tally;
}

unsigned Epoch() { return epoch; }
void Opened() { epoch = ++lastEpoch; }
void Closed() {
    epoch = 0;
    TheDead().clear();
}

void DeleteLater(Kind kind, unsigned handle, unsigned of) {
    if (handle && of && of == epoch) TheDead().push_back({kind, handle});
}

void DeleteNow() {
    for (auto [kind, handle] : TheDead()) switch (kind) {
            case Kind::Texture:
                glDeleteTextures(1, &handle);
                break;
            case Kind::Buffer:
                glDeleteBuffers(1, &handle);
                break;
            case Kind::VertexArray:
                glDeleteVertexArrays(1, &handle);
                break;
            case Kind::Framebuffer:
                glDeleteFramebuffers(1, &handle);
                break;
            case Kind::Renderbuffer:
                glDeleteRenderbuffers(1, &handle);
                break;
            case Kind::Program:
                glDeleteProgram(handle);
                break;
        }
    TheDead().clear();
}

unsigned Program(std::string_view name, const std::string& vertex, const std::string& fragment) {
    unsigned program = glCreateProgram();
    unsigned parts[] = {Compile(name, GL_VERTEX_SHADER, vertex), Compile(name, GL_FRAGMENT_SHADER, fragment)};
    for (unsigned part : parts) glAttachShader(program, part);
    glLinkProgram(program);
    for (unsigned part : parts) glDeleteShader(part);
    int good = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &good);
    if (good) return program;
    char log[2000] = "";
    glGetProgramInfoLog(program, sizeof log, nullptr, log);
    Log::Error("Renderer", "program {}: {}", name, log);
    glDeleteProgram(program);
    return 0;
}

std::string Constant(const char* name, bool value) {
    return std::string("const bool ") + name + (value ? " = true;\n" : " = false;\n");
}

int Place(unsigned program, const char* uniform) { return glGetUniformLocation(program, uniform); }

}  // namespace engine::gl
