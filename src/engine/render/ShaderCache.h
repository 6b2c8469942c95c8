#pragma once

// The graphics driver (Mesa) maps the index of its compiled shaders into memory. If the disk is full, the first access
// to a part of the index that was never written crashes the program.
namespace engine::ShaderCache {

// Call this before the OpenGL context is created, and again afterwards.
void MakeRoom();

}  // namespace engine::ShaderCache
