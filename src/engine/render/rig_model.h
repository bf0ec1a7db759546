#pragma once

#include <string>
#include <vector>

#include "engine/render/rig.h"

namespace engine {

/// What a file of assets/rigs says, in its own numbers: pixels of the drawing, y down, degrees clockwise.
struct RigModel {
    struct Bone {
        Name name;
        int parent;  // always before it; -1 for those on the ground
        Vec2 at{0};
        float turn = 0;
        Vec2 scale{1};
    };
    struct Part {
        Name name, category, label;
        int bone = 0;
        int follows = -1;
        glm::mat3x2 place{1};  // on the bone
        int order = 0;
        bool visible = true;
        Color tint;
    };
    struct Proportion {
        Vec2 scale{1}, stretch{1};
    };
    struct Build {
        std::string name;
        std::vector<Proportion> bones;  // one for each
    };
    struct Library {
        std::string name;
        SpriteLibrary sprites;
    };

    enum class Motion { Turn, Move, Scale };
    enum class Ease { Smooth, Linear, Step };
    struct Key {
        float time;
        Vec2 value;
    };
    struct Track {
        int bone;
        Motion motion;
        Ease ease;
        std::vector<Key> keys;
    };
    struct Label {
        float time;
        Name label;  // none hides the part
    };
    struct Show {
        int part;
        std::vector<Label> labels;
    };
    struct Clip {
        Name name;
        float length = 1;
        bool loops = false;
        std::vector<Track> tracks;
        std::vector<Show> shows;
        std::vector<ClipEvent> events;
    };

    float unit = 100;
    std::vector<Bone> bones;
    std::vector<Part> parts;  // from back to front
    std::vector<Library> libraries;
    std::vector<Build> builds;
    std::vector<Clip> clips;

    int FindBone(Name name) const;  // -1 when there is none
    int FindPart(Name name) const;
    const Clip* FindClip(Name name) const;
    const Build* FindBuild(const std::string& name) const;
    /// The sprite of a label: from that library, or else from the first. From near it is `near-NAME`, if that was
    /// drawn.
    SpriteRef FindSprite(const std::string& library, Name category, Name label, bool fromNear = false) const;

    static std::shared_ptr<const RigModel> Read(std::string_view xml);  // throws with the line of a mistake
};

/// Turned clockwise on a drawing whose y goes down.
glm::mat3x2 DrawingPlace(Vec2 at, float degrees, Vec2 scale);
glm::mat3x2 On(const glm::mat3x2& ground, const glm::mat3x2& thing);

}  // namespace engine
