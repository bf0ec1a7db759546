#pragma once

#include <boost/describe.hpp>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/name.h"
#include "engine/render/material.h"
#include "engine/render/texture.h"
#include "engine/render/visual.h"

namespace engine {

/// The pictures one can dress a figure in: each category ("Head") has labels ("Head_Hat").
class SpriteLibrary {
public:
    SpriteRef Find(Name category, Name label) const;          ///< none when it is unknown or not loaded
    const std::vector<Name>& Labels(Name category) const;     ///< in the order of the file; empty when unknown

private:
    friend struct RigFile;
    struct Entry {
        Name category, label;
        std::string sprite;
    };
    struct Category {
        Name name;
        std::vector<Name> labels;
    };
    std::vector<Entry> m_entries;
    std::vector<Category> m_categories;
};

struct RigModel;   // bones, parts and clips, shared by all figures of one file

/// assets/rigs/*.xml; how such a file is written stands in assets/rigs/README.md.
namespace rigs {
/// Throws std::runtime_error with the line of the first thing that does not fit.
void Add(const std::string& name, std::string_view xml);
std::shared_ptr<const RigModel> Find(const std::string& name);
std::vector<std::string> Libraries(const std::string& rig);
}  // namespace rigs

/// One cut-out picture on a bone. It keeps its category when only the label changes.
class RigPart {
public:
    Name name, category, label;
    int Order = 0;                ///< among the parts of its figure, as authored
    bool Visible = true;
    Color Tint;

private:
    friend class Rig;
    int m_bone = 0;
    float m_place[6]{};           // on the bone
    SpriteRef m_sprite;
    int m_lookedUp = -1;          // when the sprite was last searched
};

/// A cut-out figure: parts on bones, one outline round all of them, one soft shadow on the wall.
/// The whole figure has one sorting order, so that two figures never mix.
class Rig : public Visual {
public:
    Rig();
    ~Rig() override;

    void SetModel(const std::string& rig);
    void SetLibrary(const std::string& library);             ///< all parts keep category and label
    const std::string& Library() const { return m_library; }
    void SetBuild(const std::string& build);                  ///< "young", "slim", ...; empty for the plain one
    std::vector<Name> Labels(Name category) const;

    int Order = 0;
    Color Tint;                    ///< multiplies all parts
    MaterialRef Coat;              ///< colours the parts that have a mask; see "Coat" in effects.cpp
    bool Outline = true;
    bool Shadow = true;            ///< on the wall behind; only on the screen, not in render textures

    int PartCount() const { return int(m_parts.size()); }
    RigPart& Part(int index) { return m_parts.at(index); }
    RigPart* FindPart(Name name);                             ///< none when the figure has no such part
    bool SetLabel(Name part, Name label);                     ///< false when there is no such part
    bool SetLabel(Name part, Name category, Name label);

    // Animation. An animator plays clips by name; times are seconds and may lie beyond the length of a looping clip.
    bool HasClip(Name clip) const;
    float ClipLength(Name clip) const;
    bool ClipLoops(Name clip) const;
    void ResetPose();
    void Apply(Name clip, float time, float weight = 1);      ///< blends from the present pose towards the clip's
    struct Event {
        float time;
        Name call;
    };
    const std::vector<Event>& Events(Name clip) const;        ///< in order of time

    /// The object follows the bone from now on (a thing in the hand, a collider). The bone's place in the world:
    void Follow(Name bone, Ref<Object> object);
    Mat4 BonePlace(Name bone) const;
    /// All visible parts in the figure's own units, from its origin at the feet.
    Box Bounds() const;

    void Draw(DrawList& list) override;

private:
    void Created() override;
    void LateFrame() override;
    void Pose() const;

    struct Bone {
        Vec2 at{0};
        float turn = 0;
        Vec2 scale{1};
        Vec2 stretch{1};
    };
    struct Follower {
        int bone;
        Ref<Object> object;
    };
    std::string m_rig;
    std::string m_library;
    std::string m_build;
    std::shared_ptr<const RigModel> m_model;
    const SpriteLibrary* m_sprites = nullptr;
    std::vector<RigPart> m_parts;
    std::vector<Bone> m_bones;
    std::vector<Follower> m_followers;
    mutable std::vector<std::array<float, 6>> m_places;       // of the bones, in the figure
    mutable bool m_posed = false;

    BOOST_DESCRIBE_CLASS(Rig, (Visual), (Order, Tint, Outline, Shadow), (), (m_rig, m_library, m_build))
};

}  // namespace engine
