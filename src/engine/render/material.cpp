#include "engine/render/material.h"

#include <algorithm>
#include <unordered_map>

#include "engine/base/log.h"
#include "engine/render/gl.h"
#include "engine/render/painter.h"
#include "engine/render/texture_store.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

constexpr int RowSize = Material::Rows * 4;

struct Row {
    std::uint64_t sum = 0;  // of its numbers
    bool moves = false;     // by itself
    int frame = -1;         // whose lists hold it
};

struct Values {
    std::vector<float> numbers;  // a row of pixels for each material
    std::vector<Row> rows;
    std::vector<int> freeSlots, leaving;
    int frame = 0;
    int slots = 0;
    int firstChanged = 0, lastChanged = -1;
    GLuint texture = 0;
    int capacity = 0;  // of the texture
};

Values& All() {
    static auto* values = new Values;
    return *values;
}

std::unordered_map<int, Vec4>& Globals() {
    static std::unordered_map<int, Vec4> globals;
    static const world::OnReset onReset([] { globals.clear(); });
    return globals;
}

const EffectInfo::Value* FindValue(const EffectInfo& effect, Name name) {
    for (auto& value : effect.values)
        if (value.name == name) return &value;
    return nullptr;
}

const EffectInfo::TextureSlot* FindTexture(const EffectInfo& effect, Name name) {
    for (auto& texture : effect.textures)
        if (texture.name == name) return &texture;
    return nullptr;
}

}  // namespace

const EffectInfo& EffectInfo::Find(std::string_view name) {
    const auto find = [](std::string_view one) { return std::ranges::find(All(), one, &EffectInfo::name); };
    if (const auto found = find(name); found != All().end()) return *found;
    log::Warning("No effect is called \"" + std::string(name) + "\"; it is drawn plain");
    return *find("Sprite");
}

std::shared_ptr<Material> Material::Make(const std::string& effect) {
    std::shared_ptr<Material> material(new Material);
    material->m_effect = &EffectInfo::Find(effect);
    for (auto& value : material->m_effect->values) material->Write(value.name, value.start, value.column == 4 ? 4 : 1);
    return material;
}

std::shared_ptr<Material> Material::Copy() const {
    std::shared_ptr<Material> copy(new Material);
    copy->m_effect = m_effect;
    copy->m_values = m_values;
    copy->m_texture = m_texture;
    copy->m_stacks = m_stacks;
    return copy;
}

Material::~Material() { MaterialStore::Free(*this); }

bool Material::Has(Name name) const { return FindValue(*m_effect, name) || FindTexture(*m_effect, name); }

void Material::Write(Name name, Vec4 value, int width) {
    const auto* place = FindValue(*m_effect, name);
    if (!place) return;
    Vec4& row = m_values[place->row];
    const Vec4 before = row;
    if (place->column < 4)
        row[place->column] = value.x;
    else if (width == 4)
        row = value;
    else
        row.x = value.x;
    if (row != before) m_changed = true;
}

void Material::Set(Name name, float value) { Write(name, Vec4(value, 0, 0, 0), 1); }
void Material::Set(Name name, Vec4 value) { Write(name, value, 4); }

void Material::Set(Name name, std::shared_ptr<Texture> texture) {
    const auto* slot = FindTexture(*m_effect, name);
    if (!slot || slot->slot != EffectInfo::Own) return;
    m_texture = std::move(texture);
    m_changed = true;
}

void Material::Set(Name name, std::shared_ptr<TextureStack> stack) {
    const auto* slot = FindTexture(*m_effect, name);
    if (slot && slot->slot != EffectInfo::Own) m_stacks[slot->slot - EffectInfo::StackA] = std::move(stack);
}

void Material::SetOffset(Name texture, Vec2 offset) {
    const auto* slot = FindTexture(*m_effect, texture);
    if (!slot || slot->offset < 0) return;
    m_values[slot->offset].x = offset.x;
    m_values[slot->offset].y = offset.y;
    m_changed = true;
}

Vec4 Material::Vector(Name name) const {
    const auto* place = FindValue(*m_effect, name);
    if (!place) return Vec4(0);
    const Vec4& row = m_values[place->row];
    return place->column < 4 ? Vec4(row[place->column], 0, 0, 0) : row;
}

float Material::Float(Name name) const { return Vector(name).x; }
int Material::Int(Name name) const { return int(Float(name)); }

engine::Color Material::Color(Name name) const {
    const Vec4 value = Vector(name);
    return {value.x, value.y, value.z, value.w};
}

void Material::SetGlobal(Name name, Vec4 value) { Globals()[name.Id()] = value; }

Vec4 Material::Global(Name name) {
    auto found = Globals().find(name.Id());
    return found == Globals().end() ? Vec4(0) : found->second;
}

static int TakeSlot() {
    Values& values = All();
    if (!values.freeSlots.empty()) {
        const int slot = values.freeSlots.back();
        values.freeSlots.pop_back();
        return slot;
    }
    values.rows.emplace_back();
    values.numbers.resize(values.rows.size() * RowSize);
    return values.slots++;
}

int MaterialStore::Slot(const Material& material) {
    Values& values = All();
    if (const Texture* own = material.m_texture.get()) {  // it may have moved
        const Vec4 edges = TextureStore::Edges(*own, {Vec2(0), Vec2(own->Width(), own->Height())});
        material.m_changed |= material.m_values[7] != edges;
        material.m_values[7] = edges;
    }
    if (material.m_slot >= 0 && !material.m_changed) {
        values.rows[material.m_slot].frame = values.frame;
        return material.m_slot;
    }
    material.m_changed = false;
    if (material.m_slot >= 0 && values.rows[material.m_slot].frame == values.frame) {
        values.leaving.push_back(material.m_slot);
        material.m_slot = -1;
    }
    if (material.m_slot < 0) material.m_slot = TakeSlot();
    std::copy_n(&material.m_values[0].x, RowSize, &values.numbers[std::size_t(material.m_slot) * RowSize]);
    const EffectInfo& effect = *material.m_effect;
    Row& row = values.rows[material.m_slot];
    row.frame = values.frame;
    row.sum = SumOf(material.m_values, material.m_texture ? TextureStore::NumberOf(*material.m_texture) : 0);
    row.moves =
        std::ranges::any_of(effect.speeds, [&](auto at) { return material.m_values[at.first][at.second] != 0; });
    if (values.lastChanged < values.firstChanged) values.firstChanged = values.lastChanged = material.m_slot;
    values.firstChanged = std::min(values.firstChanged, material.m_slot);
    values.lastChanged = std::max(values.lastChanged, material.m_slot);
    return material.m_slot;
}

void MaterialStore::Free(Material& material) {
    if (material.m_slot >= 0) All().leaving.push_back(material.m_slot);
    material.m_slot = -1;
}

std::uint64_t MaterialStore::Sum(int slot) {
    const Row& row = All().rows[std::size_t(slot)];
    return row.moves ? SumOf(Painter::Time(), row.sum) : row.sum;
}

void MaterialStore::CleanUp() {
    Values& values = All();
    ++values.frame;
    values.freeSlots.insert(values.freeSlots.end(), values.leaving.begin(), values.leaving.end());
    values.leaving.clear();
}

void MaterialStore::Forget() { All().texture = 0; }

GLuint MaterialStore::Upload() {
    Values& values = All();
    glActiveTexture(GL_TEXTURE4);
    if (!values.texture || values.slots > values.capacity) {
        if (values.texture) glDeleteTextures(1, &values.texture);
        values.capacity = std::max(256, values.slots * 2);
        glGenTextures(1, &values.texture);
        glBindTexture(GL_TEXTURE_2D, values.texture);
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA32F, Material::Rows, values.capacity);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
        values.firstChanged = 0;
        values.lastChanged = values.slots - 1;
    }
    glBindTexture(GL_TEXTURE_2D, values.texture);
    if (values.lastChanged >= values.firstChanged)
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, values.firstChanged, Material::Rows,
                        values.lastChanged - values.firstChanged + 1, GL_RGBA, GL_FLOAT,
                        &values.numbers[std::size_t(values.firstChanged) * RowSize]);
    values.firstChanged = 0;
    values.lastChanged = -1;
    return values.texture;
}

}  // namespace engine
