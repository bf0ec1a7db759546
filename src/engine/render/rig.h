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
#include "engine/scene/animated.h"

namespace engine {

/// The pictures one can dress a figure in: each category ("Head") has labels ("Head_Hat").
class SpriteLibrary {
public:
    /// None when it is unknown or not loaded. From near: the larger drawing, if there is one.
    SpriteRef Find(Name category, Name label, bool fromNear = false) const;
    const std::vector<Name>& Labels(Name category) const;  ///< in the order of the file; empty when unknown

private:
    friend class RigFile;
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

struct RigModel;  // bones, parts and clips, shared by all figures of one file

/// assets/rigs/*.xml; how such a file is written stands in assets/rigs/README.md.
namespace rigs {
/// Throws std::runtime_error with the line of the first thing that does not fit.
void Add(const std::string& name, std::string_view xml);
std::shared_ptr<const RigModel> Find(const std::string& name);
}  // namespace rigs

/// One cut-out picture on a bone. It keeps its category when only the label changes.
class RigPart {
public:
    Name name, category, label;  ///< change them through the figure
    int Order = 0;               ///< among the parts of its figure, as authored
    bool Visible = true;
    Color Tint;

private:
    friend class Rig;
    friend struct FigurePainter;
    enum class Played : std::uint8_t { Nothing, Shown, Label, Hidden };
    Played m_played = Played::Nothing;  // what a clip makes of it for now
    Name m_playedLabel;
    int m_follows = -1;  // takes the labels of that part
    SpriteRef m_sprite;
    Name m_spriteLabel;   // the one it was searched for
    int m_lookedUp = -1;  // and when
};

/// A cut-out figure: parts on bones, one outline round all of them, one soft shadow on the wall.
/// The whole figure has one sorting order, so that two figures never mix.
class Rig : public Visual, public Animated {
public:
    void SetModel(const std::string& rig);
    void SetLibrary(const std::string& library);  ///< all parts keep category and label
    const std::string& Library() const { return m_library; }
    void SetBuild(const std::string& build);  ///< "young", "slim", ...; empty for the plain one
    const std::vector<Name>& Labels(Name category);

    Color Tint;        ///< multiplies all parts
    MaterialRef Coat;  ///< colours the parts that have a mask; see shaders/Coat.frag
    bool Outline = true;
    bool Shadow = true;     ///< on the wall behind; only on the screen, not in render textures
    bool FromNear = false;  ///< is shown large, with the pictures made for that

    int PartCount() { return Ready() ? int(m_parts.size()) : 0; }
    RigPart& Part(int index);              ///< from back to front; throws when out of range
    RigPart* FindPart(Name name);          ///< none when the figure has no such part
    bool SetLabel(Name part, Name label);  ///< false when there is no such part
    bool SetLabel(Name part, Name category, Name label);

    // Animation, as an Animator plays it.
    bool HasClip(Name clip) override;
    float ClipLength(Name clip) override;
    bool ClipLoops(Name clip) override;
    void ResetPose() override;
    void Apply(Name clip, float time, float weight = 1) override;
    const std::vector<ClipEvent>& Events(Name clip) override;

    /// The object follows the bone from now on (a thing in the hand, a collider). The bone's place in the world:
    void Follow(Name bone, Ref<Object> object);
    Mat4 BonePlace(Name bone);
    /// All visible parts in world units, from the figure's origin at the feet.
    Box Bounds();

    void Draw(DrawList& list) override;

    /// What a clip does to a bone, on top of how it is built.
    struct BonePose {
        Vec2 move{0};
        float turn = 0;
        Vec2 scale{1};
    };

private:
    friend struct FigurePainter;
    void LateFrame() override;
    bool Ready();  // makes the parts when only the file's name is set
    void Build();
    void Place() const;         // works out where the bones are
    void Settle(float pixels);  // of one unit of the drawing
    const Sprite* SpriteOf(RigPart& part) const;

    std::string m_rig;
    std::string m_library;
    std::string m_build;
    std::shared_ptr<const RigModel> m_model;
    std::vector<RigPart> m_parts;
    std::vector<BonePose> m_bones;
    std::vector<BonePose> m_before;  // while two clips blend
    std::vector<int> m_followedBones;
    std::vector<Ref<Object>> m_followers;       // one for each of them
    mutable std::vector<glm::mat3x2> m_places;  // of the bones, in the drawing's coordinates
    mutable bool m_isPlaced = false;
    std::vector<glm::mat3x2> m_drawnPlaces;  // where they were when it was last drawn
    int m_lookedUp = -1;                     // when the file was last searched

    BOOST_DESCRIBE_CLASS(Rig, (Visual), (Tint, Coat, Outline, Shadow, FromNear), (),
                         (m_rig, m_library, m_build, m_model, m_parts, m_bones, m_followedBones, m_followers))
};

}  // namespace engine
