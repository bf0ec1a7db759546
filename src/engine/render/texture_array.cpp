#include "engine/render/texture_array.h"

#include <memory>
#include <unordered_set>
#include <utility>
#include <vector>

#include "engine/render/gl.h"
#include "engine/render/texture.h"

namespace engine {
namespace {

std::vector<std::unique_ptr<TextureArray>>& Leaving() {
    static auto* arrays = new std::vector<std::unique_ptr<TextureArray>>;
    return *arrays;
}

std::unordered_set<TextureArray*>& Arrays() {
    static auto* arrays = new std::unordered_set<TextureArray*>;
    return *arrays;
}

}  // namespace

TextureArray::TextureArray() { Arrays().insert(this); }

TextureArray::~TextureArray() {
    Arrays().erase(this);
    if (id && !block && HasGl()) glDeleteTextures(1, &id);
}

void TextureArray::Create(int newWidth, int newHeight, int newLayers, int newLevels, GLenum filter) {
    if (id) glDeleteTextures(1, &id);
    width = newWidth, height = newHeight, layers = newLayers, levels = newLevels;
    lacksLevels = false;
    Changed();
    glGenTextures(1, &id);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D_ARRAY, id);
    glTexStorage3D(GL_TEXTURE_2D_ARRAY, levels, GL_RGBA8, width, height, layers);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, levels > 1 ? GL_LINEAR_MIPMAP_LINEAR : GLint(filter));
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GLint(filter));
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

void TextureArray::DropLevels() const {
    if (std::exchange(lacksLevels, true)) return;
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D_ARRAY, id);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAX_LEVEL, 0);
}

void TextureArray::MakeLevels() const {
    if (!std::exchange(lacksLevels, false)) return;
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D_ARRAY, id);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAX_LEVEL, 1000);
    glGenerateMipmap(GL_TEXTURE_2D_ARRAY);
    Changed();  // also where it is shown large
}

void TextureArray::CleanUp() { Leaving().clear(); }

void TextureArray::ForgetAll() {
    for (TextureArray* array : Arrays()) array->id = 0;
}

void AfterTheFrame::operator()(TextureArray* array) const {
    std::unique_ptr<TextureArray> last(array);
    if (HasGl()) Leaving().push_back(std::move(last));
}

}  // namespace engine
