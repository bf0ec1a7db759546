#include "engine/render/rig.h"

#include <algorithm>
#include <cmath>

#include "engine/render/rig_model.h"
#include "engine/scene/object.h"
#include "engine/scene/type.h"

namespace engine {
namespace {

const KnownType<Rig> known;

float Eased(float share, RigModel::Ease ease) {
    if (ease == RigModel::Ease::Step) return 0;
    return ease == RigModel::Ease::Linear ? share : share * share * (3 - 2 * share);
}

Vec2 Sample(const RigModel::Track& track, float time) {
    const auto& keys = track.keys;
    auto next = std::ranges::upper_bound(keys, time, {}, &RigModel::Key::time);
    if (next == keys.begin()) return keys.front().value;
    if (next == keys.end()) return keys.back().value;
    const auto& last = *std::prev(next);
    return glm::mix(last.value, next->value, Eased((time - last.time) / (next->time - last.time), track.ease));
}

float InClip(const RigModel::Clip& clip, float time) {
    if (!clip.loops) return std::clamp(time, 0.f, clip.length);
    const float rest = std::fmod(time, clip.length);
    return rest < 0 ? rest + clip.length : rest;
}

}  // namespace

bool Rig::Ready() {
    if (m_model) return true;
    if (m_rig.empty() || m_lookedUp == sprites::Version()) return false;
    m_lookedUp = sprites::Version();
    m_model = rigs::Find(m_rig);
    if (m_model) Build();
    return m_model != nullptr;
}

void Rig::SetModel(const std::string& rig) {
    if (rig == m_rig && m_model) return;
    m_rig = rig;
    m_model = nullptr;
    m_lookedUp = -1;
    Ready();
}

void Rig::Build() {
    m_parts.clear();
    for (const auto& part : m_model->parts) {
        RigPart& made = m_parts.emplace_back();
        made.name = part.name, made.category = part.category, made.label = part.label;
        made.Order = part.order, made.Visible = part.visible, made.Tint = part.tint;
        made.m_follows = part.follows;
    }
    m_bones.assign(m_model->bones.size(), {});
    m_isPlaced = false;
    if (m_library.empty() && !m_model->libraries.empty()) m_library = m_model->libraries.front().name;
}

void Rig::SetLibrary(const std::string& library) {
    if (library == m_library) return;
    m_library = library;
    for (RigPart& part : m_parts) part.m_lookedUp = -1;
}

void Rig::SetBuild(const std::string& build) {
    m_build = build;
    m_isPlaced = false;
}

const std::vector<Name>& Rig::Labels(Name category) {
    static const std::vector<Name> none;
    if (!Ready()) return none;
    for (const auto& library : m_model->libraries)
        if (library.name == m_library)
            if (const auto& labels = library.sprites.Labels(category); !labels.empty()) return labels;
    return m_model->libraries.empty() ? none : m_model->libraries.front().sprites.Labels(category);
}

RigPart& Rig::Part(int index) {
    Ready();
    return m_parts.at(std::size_t(index));
}

RigPart* Rig::FindPart(Name name) {
    if (!Ready()) return nullptr;
    auto found = std::ranges::find(m_parts, name, &RigPart::name);
    return found == m_parts.end() ? nullptr : &*found;
}

bool Rig::SetLabel(Name part, Name label) {
    RigPart* found = FindPart(part);
    return found && SetLabel(part, found->category, label);
}

bool Rig::SetLabel(Name part, Name category, Name label) {
    RigPart* found = FindPart(part);
    if (!found) return false;
    if (found->category != category) found->m_lookedUp = -1;
    found->category = category;
    found->label = label;
    const int index = int(found - m_parts.data());
    for (RigPart& other : m_parts)
        if (other.m_follows == index && std::ranges::count(Labels(other.category), label)) other.label = label;
    return true;
}

bool Rig::HasClip(Name clip) { return Ready() && m_model->FindClip(clip); }

float Rig::ClipLength(Name clip) {
    const auto* found = Ready() ? m_model->FindClip(clip) : nullptr;
    return found ? found->length : 0;
}

bool Rig::ClipLoops(Name clip) {
    const auto* found = Ready() ? m_model->FindClip(clip) : nullptr;
    return found && found->loops;
}

const std::vector<ClipEvent>& Rig::Events(Name clip) {
    static const std::vector<ClipEvent> none;
    const auto* found = Ready() ? m_model->FindClip(clip) : nullptr;
    return found ? found->events : none;
}

void Rig::ResetPose() {
    std::ranges::fill(m_bones, BonePose{});
    for (RigPart& part : m_parts) part.m_played = RigPart::Played::Nothing;
    m_isPlaced = false;
}

/// After a salto a figure stands as before it: blending must not wind it back.
static float BlendTurns(float from, float to, float weight) { return from + std::remainder(to - from, 360.f) * weight; }

void Rig::Apply(Name name, float time, float weight) {
    const auto* clip = Ready() ? m_model->FindClip(name) : nullptr;
    if (!clip) return;
    time = InClip(*clip, time);
    const bool blends = weight < 1;
    if (blends) {  // what the clip leaves alone goes back to how it is built
        m_before = m_bones;
        for (BonePose& bone : m_bones)
            bone = {bone.move * (1 - weight), BlendTurns(bone.turn, 0, weight), glm::mix(bone.scale, Vec2(1), weight)};
    }
    for (const auto& track : clip->tracks) {
        const Vec2 value = Sample(track, time);
        BonePose& bone = m_bones[track.bone];
        const BonePose& from = blends ? m_before[track.bone] : bone;
        if (track.motion == RigModel::Motion::Turn)
            bone.turn = blends ? BlendTurns(from.turn, value.x, weight) : value.x;
        if (track.motion == RigModel::Motion::Move) bone.move = glm::mix(from.move, value, weight);
        if (track.motion == RigModel::Motion::Scale) bone.scale = glm::mix(from.scale, value, weight);
    }
    m_isPlaced = false;
    if (weight < 0.5f) return;  // pictures can't blend: the stronger clip chooses them
    if (blends)
        for (RigPart& part : m_parts) part.m_played = RigPart::Played::Nothing;
    for (const auto& show : clip->shows) {
        auto next = std::ranges::upper_bound(show.labels, time, {}, &RigModel::Label::time);
        if (next == show.labels.begin()) continue;
        RigPart& part = m_parts[show.part];
        part.m_playedLabel = std::prev(next)->label;
        static const Name ItsOwn("+");
        part.m_played = part.m_playedLabel == Name()   ? RigPart::Played::Hidden
                        : part.m_playedLabel == ItsOwn ? RigPart::Played::Shown
                                                       : RigPart::Played::Label;
    }
}

void Rig::Place() const {
    if (m_isPlaced) return;
    m_isPlaced = true;
    const auto* build = m_model->FindBuild(m_build);
    const std::size_t count = m_bones.size();
    m_places.resize(count);
    for (std::size_t i = 0; i < count; ++i) {
        const auto& bone = m_model->bones[i];
        const BonePose& pose = m_bones[i];
        Vec2 at = bone.at, scale = bone.scale * pose.scale;
        if (build) {
            scale *= build->bones[i].scale;
            if (bone.parent >= 0) at *= build->bones[bone.parent].stretch;
        }
        m_places[i] = DrawingPlace(at + pose.move, bone.turn + pose.turn, scale);
        if (bone.parent >= 0) m_places[i] = On(m_places[bone.parent], m_places[i]);
    }
}

const Sprite* Rig::SpriteOf(RigPart& part) const {
    using Played = RigPart::Played;
    if (part.m_played == Played::Hidden || (part.m_played == Played::Nothing && !part.Visible)) return nullptr;
    const Name label = part.m_played == Played::Label ? part.m_playedLabel : part.label;
    if (part.m_lookedUp != sprites::Version() || part.m_spriteLabel != label) {
        part.m_sprite = m_model->FindSprite(m_library, part.category, label, FromNear);
        part.m_spriteLabel = label;
        part.m_lookedUp = sprites::Version();
    }
    return part.m_sprite.get();
}

void Rig::Follow(Name bone, Ref<Object> object) {
    const int index = Ready() ? m_model->FindBone(bone) : -1;
    if (index < 0) return;
    m_followedBones.push_back(index);
    m_followers.push_back(object);
    LateFrame();
}

Mat4 Rig::BonePlace(Name bone) {
    const int index = Ready() ? m_model->FindBone(bone) : -1;
    const Mat4& figure = object().WorldMatrix();
    if (index < 0) return figure;
    Place();
    const glm::mat3x2& at = m_places[index];
    // The drawing's y goes down: turning with it and back again keeps things upright.
    Mat4 place(1);
    place[0] = {at[0].x, -at[0].y, 0, 0};
    place[1] = {-at[1].x, at[1].y, 0, 0};
    place[3] = {at[2].x / m_model->unit, -at[2].y / m_model->unit, 0, 1};
    return figure * place;
}

void Rig::LateFrame() {
    if (m_followers.empty()) return;
    for (std::size_t i = 0; i < m_followers.size(); ++i) {
        Object* object = m_followers[i].Get();
        if (!object) continue;
        const Mat4 place = BonePlace(m_model->bones[m_followedBones[i]].name);
        const Vec3 right = glm::normalize(Vec3(place[0])), up = glm::normalize(Vec3(place[1]));
        object->SetWorldPosition(Vec3(place[3]));
        object->SetWorldRotation(glm::quat_cast(glm::mat3(right, up, glm::cross(right, up))));
    }
}

Box Rig::Bounds() {
    if (!Ready()) return {};
    Place();
    Vec2 low(1e9f), high(-1e9f);
    for (std::size_t i = 0; i < m_parts.size(); ++i) {
        const Sprite* sprite = SpriteOf(m_parts[i]);
        if (!sprite) continue;
        const auto place = On(m_places[m_model->parts[i].bone], m_model->parts[i].place);
        const Vec2 size = sprite->DrawnSize(), corner(-sprite->pivot.x * size.x, (sprite->pivot.y - 1) * size.y);
        for (Vec2 share : {Vec2(0, 0), Vec2(1, 0), Vec2(0, 1), Vec2(1, 1)}) {
            const Vec2 at = place * Vec3(corner + size * share, 1);
            low = glm::min(low, Vec2(at.x, -at.y));
            high = glm::max(high, Vec2(at.x, -at.y));
        }
    }
    return low.x > high.x ? Box{} : Box{low / m_model->unit, (high - low) / m_model->unit};
}

}  // namespace engine
