#pragma once

#include <array>
#include <memory>
#include <string>

#include "engine/base/math.h"
#include "engine/base/name.h"

namespace engine {

class Texture;
class TextureStack;

/// How a surface is drawn: an effect and its values by name. Shared by whoever holds the same pointer; Copy makes an
/// own one. A name that the effect does not know is ignored, as in animations.
class Material {
public:
    /// Each effect is a file in shaders/ and begins with its values: "Sprite", "Coat", "Cutout", "Progress", ...
    static std::shared_ptr<Material> Make(const std::string& effect);
    std::shared_ptr<Material> Copy() const;
    ~Material();

    bool Has(Name name) const;

    void Set(Name name, float value);
    void Set(Name name, int value) { Set(name, float(value)); }
    void Set(Name name, Vec4 value);
    void Set(Name name, Color value) { Set(name, Vec4(value.r, value.g, value.b, value.a)); }
    void Set(Name name, std::shared_ptr<Texture> texture);
    void Set(Name name, std::shared_ptr<TextureStack> stack);
    void SetOffset(Name texture, Vec2 offset);  ///< in widths and heights of that texture

    float Float(Name name) const;  ///< 0 for an unknown name
    int Int(Name name) const;
    Vec4 Vector(Name name) const;
    engine::Color Color(Name name) const;

    /// Values that every material sees, such as "GlobalTimeScale" and "ShadowColor".
    static void SetGlobal(Name name, Vec4 value);
    static void SetGlobal(Name name, float value) { SetGlobal(name, Vec4(value, 0, 0, 0)); }
    static void SetGlobal(Name name, engine::Color value) { SetGlobal(name, Vec4(value.r, value.g, value.b, value.a)); }
    static Vec4 Global(Name name);

    static constexpr int Rows = 8;

private:
    friend class DrawList;
    friend struct MaterialStore;
    Material() = default;
    void Write(Name name, Vec4 value, int width);
    const struct EffectInfo* m_effect = nullptr;
    mutable std::array<Vec4, Rows> m_values{};
    std::shared_ptr<Texture> m_texture;  // beside the sprite's own
    std::array<std::shared_ptr<TextureStack>, 2> m_stacks;
    mutable int m_slot = -1;  // its row on the graphics side
    mutable bool m_changed = true;
};
using MaterialRef = std::shared_ptr<Material>;

}  // namespace engine
