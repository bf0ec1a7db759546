#pragma once

#include <GLES3/gl3.h>

#include <cstdint>

namespace engine {

/// A GL texture array. Only what cameras paint has mip levels: pictures lie there as large as they are shown.
struct TextureArray {
    GLuint id = 0;  // 0 also when the context was lost
    int width = 0, height = 0, layers = 0, levels = 0;
    const TextureArray* block = nullptr;  // of shared pages: they are layers of it, and own nothing themselves
    int layer = 0;
    mutable std::uint32_t version = 0;  // another one whenever what it shows has changed, but for pictures on pages

    TextureArray();
    TextureArray(const TextureArray&) = delete;
    ~TextureArray();
    void Create(int newWidth, int newHeight, int newLayers, int newLevels, GLenum filter);

    /// Smaller copies of what a camera draws cost more than the drawing: only who shows it small has them made.
    void DropLevels() const;
    void MakeLevels() const;
    mutable bool lacksLevels = false;
    void Changed() const { version = ++s_versions; }

    static void CleanUp();    ///< before a frame: those that went since the last one
    static void ForgetAll();  ///< the context is gone, and took them along

private:
    static inline std::uint32_t s_versions = 0;
};

}  // namespace engine
