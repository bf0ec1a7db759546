#include <algorithm>
#include <cmath>
#include <map>
#include <pugixml.hpp>
#include <stdexcept>

#include "engine/base/log.h"
#include "engine/base/supply.h"
#include "engine/render/rig_model.h"
#include "engine/scene/values.h"

namespace engine {

/// Reads one file. Whatever is wrong in it is told with its line.
class RigFile {
public:
    explicit RigFile(std::string_view xml) : m_xml(xml) {}

    std::shared_ptr<const RigModel> Read() {
        pugi::xml_document file;
        const auto result = file.load_buffer(m_xml.data(), m_xml.size());
        if (!result) Fail(result.offset, result.description());
        const auto rig = file.child("rig");
        if (!rig) Fail(0, "the file has no <rig>");
        Value(rig, "unit", m_model.unit);
        if (!(m_model.unit > 0)) Fail(rig, "unit must be above 0");
        for (auto node : rig.children("bone")) Bone(node, -1);
        for (auto node : rig.children("part")) Part(node);
        std::ranges::stable_sort(m_model.parts, {}, &RigModel::Part::order);
        for (auto node : rig.children("part"))
            if (node.attribute("follow")) m_model.parts[PartOf(node, "name")].follows = PartOf(node, "follow");
        for (auto node : rig.children("library")) Library(node);
        for (auto node : rig.children("build")) Build(node);
        for (auto node : rig.children("clip")) Clip(node);
        for (auto node : rig.children())
            if (const std::string_view name = node.name(); node.type() == pugi::node_element && name != "bone" &&
                                                           name != "part" && name != "library" && name != "build" &&
                                                           name != "clip")
                Fail(node, "<" + std::string(name) + "> means nothing here");
        return std::make_shared<RigModel>(std::move(m_model));
    }

private:
    [[noreturn]] void Fail(std::ptrdiff_t offset, const std::string& what) const {
        const auto end = m_xml.begin() + std::clamp<std::ptrdiff_t>(offset, 0, std::ptrdiff_t(m_xml.size()));
        throw std::runtime_error("line " + std::to_string(std::count(m_xml.begin(), end, '\n') + 1) + ": " + what);
    }
    [[noreturn]] void Fail(pugi::xml_node node, const std::string& what) const { Fail(node.offset_debug(), what); }

    template <class T>
    void Value(pugi::xml_node node, const char* name, T& value) const {
        if (auto attribute = node.attribute(name); attribute && !FromText(std::string_view(attribute.value()), value))
            Fail(node, std::string(name) + "=\"" + attribute.value() + "\" can't be read");
    }
    Name Needed(pugi::xml_node node, const char* name) const {
        if (!*node.attribute(name).value()) Fail(node, "<" + std::string(node.name()) + "> needs " + name);
        return node.attribute(name).value();
    }
    int BoneOf(pugi::xml_node node, const char* attribute) const {
        const int bone = m_model.FindBone(Needed(node, attribute));
        if (bone < 0) Fail(node, "no bone is called " + std::string(node.attribute(attribute).value()));
        return bone;
    }
    int PartOf(pugi::xml_node node, const char* attribute) const {
        const int part = m_model.FindPart(Needed(node, attribute));
        if (part < 0) Fail(node, "no part is called " + std::string(node.attribute(attribute).value()));
        return part;
    }

    void Bone(pugi::xml_node node, int parent) {
        RigModel::Bone bone{Needed(node, "name"), parent};
        if (m_model.FindBone(bone.name) >= 0) Fail(node, "a second bone is called " + bone.name.Text());
        Value(node, "at", bone.at);
        Value(node, "turn", bone.turn);
        Value(node, "scale", bone.scale);
        const int index = int(m_model.bones.size());
        m_model.bones.push_back(bone);
        for (auto child : node.children("bone")) Bone(child, index);
    }

    void Part(pugi::xml_node node) {
        RigModel::Part part{Needed(node, "name"), Needed(node, "category"), node.attribute("label").value()};
        if (m_model.FindPart(part.name) >= 0) Fail(node, "a second part is called " + part.name.Text());
        part.bone = BoneOf(node, "bone");
        Vec2 at(0), scale(1);
        float turn = 0;
        Value(node, "at", at);
        Value(node, "turn", turn);
        Value(node, "scale", scale);
        part.place = DrawingPlace(at, turn, scale);
        part.order = int(m_model.parts.size() + 1) * 10;
        Value(node, "order", part.order);
        Value(node, "visible", part.visible);
        Value(node, "tint", part.tint);
        m_model.parts.push_back(part);
    }

    void Library(pugi::xml_node node) {
        RigModel::Library library{Needed(node, "name").Text()};
        const std::string before = node.attribute("sprites").value();
        for (auto child : node.children("label")) {
            const Name category = Needed(child, "category"), name = Needed(child, "name");
            const auto sprite = child.attribute("sprite");
            const std::string shown = sprite ? sprite.value() : name.Text();
            const std::string picture = shown.starts_with('/') ? shown.substr(1) : before + shown;
            library.sprites.m_entries.push_back({category, name, shown == "-" ? "" : picture});
            auto& categories = library.sprites.m_categories;
            auto found = std::ranges::find(categories, category, &SpriteLibrary::Category::name);
            if (found == categories.end()) found = categories.insert(found, {category, {}});
            if (std::ranges::find(found->labels, name) != found->labels.end())
                Fail(child, "a second label " + name.Text());
            found->labels.push_back(name);
        }
        m_model.libraries.push_back(std::move(library));
    }

    void Build(pugi::xml_node node) {
        RigModel::Build build{Needed(node, "name").Text()};
        build.bones.resize(m_model.bones.size());
        for (auto child : node.children("bone")) {
            RigModel::Proportion& bone = build.bones[BoneOf(child, "name")];
            Value(child, "scale", bone.scale);
            Value(child, "stretch", bone.stretch);
        }
        m_model.builds.push_back(std::move(build));
    }

    /// "0:36 0.4:-32": hands each time and what stands after it to `take`.
    void Keys(pugi::xml_node node, const std::function<bool(float, std::string_view)>& take) const {
        std::string_view rest = node.attribute("keys").value();
        float last = -1;
        while (!rest.empty()) {
            const std::string_view key = NextEntry(rest, ' ');
            if (key.empty()) continue;
            const auto colon = key.find(':');
            float time = 0;
            if (colon == key.npos || !FromText(key.substr(0, colon), time) || time < last ||
                !take(time, key.substr(colon + 1)))
                Fail(node, "the key " + std::string(key) + " can't be read; keys are seconds:value, in order of time");
            last = time;
        }
        if (last < 0) Fail(node, "<" + std::string(node.name()) + "> needs keys");
    }

    void Clip(pugi::xml_node node) {
        RigModel::Clip clip{Needed(node, "name")};
        if (m_model.FindClip(clip.name)) Fail(node, "a second clip is called " + clip.name.Text());
        Value(node, "length", clip.length);
        Value(node, "loop", clip.loops);
        if (!(clip.length > 0)) Fail(node, "length must be above 0");
        for (auto child : node.children()) {
            if (child.type() != pugi::node_element) continue;
            const std::string_view kind = child.name();
            if (kind == "call") {
                ClipEvent event{0, Needed(child, "name")};
                Value(child, "at", event.time);
                clip.events.push_back(event);
            } else if (kind == "show") {
                RigModel::Show show{PartOf(child, "part")};
                Keys(child, [&](float time, std::string_view label) {
                    show.labels.push_back({time, label == "-" ? Name() : Name(label)});
                    return !label.empty();
                });
                clip.shows.push_back(std::move(show));
            } else {
                clip.tracks.push_back(Track(child, kind));
            }
        }
        std::ranges::stable_sort(clip.events, {}, &ClipEvent::time);
        m_model.clips.push_back(std::move(clip));
    }

    RigModel::Track Track(pugi::xml_node node, std::string_view kind) const {
        using enum RigModel::Motion;
        if (kind != "turn" && kind != "move" && kind != "scale")
            Fail(node, "a clip knows turn, move, scale, show and call");
        RigModel::Track track{BoneOf(node, "bone"), kind == "turn" ? Turn : kind == "move" ? Move : Scale};
        const std::string_view ease = node.attribute("ease").value();
        if (!ease.empty() && ease != "smooth" && ease != "linear" && ease != "step")
            Fail(node, "ease is smooth, linear or step");
        track.ease = ease == "linear" ? RigModel::Ease::Linear
                     : ease == "step" ? RigModel::Ease::Step
                                      : RigModel::Ease::Smooth;
        Keys(node, [&](float time, std::string_view text) {
            Vec2 value(0);
            const bool fine = track.motion == Turn ? FromText(text, value.x) : FromText(text, value);
            track.keys.push_back({time, value});
            return fine;
        });
        return track;
    }

    std::string_view m_xml;
    RigModel m_model;
};

std::shared_ptr<const RigModel> RigModel::Read(std::string_view xml) { return RigFile(xml).Read(); }

glm::mat3x2 DrawingPlace(Vec2 at, float degrees, Vec2 scale) {
    const float angle = glm::radians(degrees), c = std::cos(angle), s = std::sin(angle);
    return {Vec2(c, s) * scale.x, Vec2(-s, c) * scale.y, at};
}

glm::mat3x2 On(const glm::mat3x2& ground, const glm::mat3x2& thing) {
    return {ground[0] * thing[0].x + ground[1] * thing[0].y, ground[0] * thing[1].x + ground[1] * thing[1].y,
            ground[0] * thing[2].x + ground[1] * thing[2].y + ground[2]};
}

int RigModel::FindBone(Name name) const {
    auto found = std::ranges::find(bones, name, &Bone::name);
    return found == bones.end() ? -1 : int(found - bones.begin());
}

int RigModel::FindPart(Name name) const {
    auto found = std::ranges::find(parts, name, &Part::name);
    return found == parts.end() ? -1 : int(found - parts.begin());
}

const RigModel::Clip* RigModel::FindClip(Name name) const {
    auto found = std::ranges::find(clips, name, &Clip::name);
    return found == clips.end() ? nullptr : &*found;
}

const RigModel::Build* RigModel::FindBuild(const std::string& name) const {
    auto found = std::ranges::find(builds, name, &Build::name);
    return found == builds.end() ? nullptr : &*found;
}

SpriteRef RigModel::FindSprite(const std::string& library, Name category, Name label, bool fromNear) const {
    for (const Library& own : libraries)
        if (own.name == library && std::ranges::count(own.sprites.Labels(category), label))
            return own.sprites.Find(category, label, fromNear);
    return libraries.empty() ? nullptr : libraries.front().sprites.Find(category, label, fromNear);
}

SpriteRef SpriteLibrary::Find(Name category, Name label, bool fromNear) const {
    const auto entry = std::ranges::find_if(
        m_entries, [&](const Entry& one) { return one.label == label && one.category == category; });
    if (entry == m_entries.end() || entry->sprite.empty()) return nullptr;
    const SpriteRef larger = fromNear ? sprites::Find("near-" + entry->sprite) : nullptr;
    return larger ? larger : sprites::Find(entry->sprite);
}

const std::vector<Name>& SpriteLibrary::Labels(Name category) const {
    static const std::vector<Name> none;
    auto found = std::ranges::find(m_categories, category, &Category::name);
    return found == m_categories.end() ? none : found->labels;
}

namespace rigs {
namespace {

std::map<std::string, std::shared_ptr<const RigModel>>& All() {
    static auto* models = new std::map<std::string, std::shared_ptr<const RigModel>>;
    return *models;
}

}  // namespace

void Add(const std::string& name, std::string_view xml) { All()[name] = RigModel::Read(xml); }

std::shared_ptr<const RigModel> Find(const std::string& name) {
    if (!All().contains(name)) supply::Fetch(supply::Kind::Rig, name);
    auto found = All().find(name);
    return found == All().end() ? nullptr : found->second;
}

}  // namespace rigs
}  // namespace engine
