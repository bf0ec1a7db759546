#include "engine/render/painter.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <glm/gtc/type_ptr.hpp>
#include <unordered_map>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/meanwhile.h"
#include "engine/render/camera.h"
#include "engine/render/device.h"
#include "engine/render/font.h"
#include "engine/render/render_texture.h"
#include "engine/render/texture_store.h"
#include "engine/render/visual.h"
#include "engine/scene/object.h"
#include "engine/scene/world.h"

namespace engine {

namespace device {
Counts& Counting();
}

namespace {

const EffectInfo& EffectOf(Run::Kind kind) {
    using Kind = Run::Kind;
    static const EffectInfo &shadow = EffectInfo::Find("Shadow"), &kept = EffectInfo::Find("Kept"),
                            &fill = EffectInfo::Find("Fill"), &plain = EffectInfo::Find("Sprite");
    switch (kind) {
        case Kind::Shadow:
            return shadow;
        case Kind::Kept:
            return kept;
        case Kind::Fill:
        case Kind::Ground:
        case Kind::ShadowArea:
            return fill;
        default:
            return plain;
    }
}

struct Program {
    GLuint id = 0;
    GLint view, triangles, pageSize, screen, top, time, ownLayer;
};

GLuint Compile(GLenum kind, const char* code, const std::string& name) {
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &code, nullptr);
    glCompileShader(shader);
    GLint fine = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
    if (!fine) {
        char why[2000] = "";
        glGetShaderInfoLog(shader, sizeof why, nullptr, why);
        log::Error("Effect " + name + " does not compile: " + why);
    }
    return shader;
}

Program Build(const EffectInfo& effect) {
    Program program;
    program.id = glCreateProgram();
    const GLuint vertex = Compile(GL_VERTEX_SHADER, effect.corners, effect.name);
    const GLuint fragment = Compile(GL_FRAGMENT_SHADER, effect.surface, effect.name);
    glAttachShader(program.id, vertex);
    glAttachShader(program.id, fragment);
    glLinkProgram(program.id);
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    auto place = [&](const char* name) { return glGetUniformLocation(program.id, name); };
    program.view = place("uView"), program.triangles = place("uTriangles"), program.pageSize = place("uPageSize");
    program.screen = place("uScreen"), program.top = place("uTop"), program.time = place("uTime");
    program.ownLayer = place("uOwnLayer");
    glUseProgram(program.id);
    const char* units[] = {"uPage", "uOwn", "uStackA", "uStackB", "uValues"};
    for (int i = 0; i < int(std::size(units)); ++i) glUniform1i(place(units[i]), i);
    return program;
}

/// What stays on the graphics side between frames.
struct Gpu {
    std::unordered_map<const EffectInfo*, Program> programs;
    GLuint vertices = 0;
    /// The driver may still read what the last frames wrote, so each third frame writes to the same buffer again.
    struct Buffer {
        GLuint id = 0;
        std::size_t room = 0, used = 0;
    } buffers[3];
    int current = 0;
    double shaderTime = 0;
    TextureArray black;  // stands in for what nobody set, or what was lost
};

Gpu& Side() {
    static auto* side = new Gpu;
    return *side;
}

const Program& Use(const EffectInfo* effect) {
    auto [found, isNew] = Side().programs.try_emplace(effect);
    if (isNew) found->second = Build(*effect);
    glUseProgram(found->second.id);
    return found->second;
}

/// Writes the quads behind those of this frame's other lists and tells where.
std::size_t Write(const std::vector<Quad>& quads) {
    Gpu::Buffer& buffer = Side().buffers[Side().current];
    if (!buffer.id) glGenBuffers(1, &buffer.id);
    glBindBuffer(GL_ARRAY_BUFFER, buffer.id);
    if (buffer.used + quads.size() > buffer.room) {
        buffer.room = (buffer.used + quads.size()) * 2;
        buffer.used = 0;  // earlier lists are drawn from the storage that the driver keeps for them
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(buffer.room * sizeof(Quad)), nullptr, GL_DYNAMIC_DRAW);
    }
    const std::size_t first = buffer.used;
    buffer.used += quads.size();
    glBufferSubData(GL_ARRAY_BUFFER, GLintptr(first * sizeof(Quad)), GLsizeiptr(quads.size() * sizeof(Quad)),
                    quads.data());
    return first;
}

/// ES 3.0 cannot start an instanced call in the middle, so the attributes are moved instead.
void PointAt(std::size_t first, bool triangles) {
    const auto at = [&](std::size_t offset) { return reinterpret_cast<const void*>(first * sizeof(Quad) + offset); };
    constexpr GLsizei Step = sizeof(Quad);
    glVertexAttribPointer(0, 3, GL_FLOAT, false, Step, at(offsetof(Quad, origin)));
    glVertexAttribPointer(1, 3, GL_FLOAT, false, Step, at(offsetof(Quad, right)));
    glVertexAttribPointer(2, 3, GL_FLOAT, false, Step, at(offsetof(Quad, up)));
    glVertexAttribPointer(3, 4, GL_UNSIGNED_SHORT, true, Step, at(offsetof(Quad, uv)));
    glVertexAttribPointer(4, 2, GL_UNSIGNED_SHORT, true, Step, at(offsetof(Quad, mask)));
    glVertexAttribIPointer(5, 2, GL_UNSIGNED_BYTE, Step, at(offsetof(Quad, layer)));
    glVertexAttribIPointer(6, 1, GL_UNSIGNED_SHORT, Step, at(offsetof(Quad, material)));
    glVertexAttribPointer(7, 4, GL_UNSIGNED_BYTE, true, Step, at(offsetof(Quad, color)));
    for (GLuint i = 0; i < 8; ++i) glVertexAttribDivisor(i, triangles ? 0 : 1);
}

void SetBlending(Run::Kind kind, bool isScreen) {
    glBlendEquation(kind == Run::Kind::Shadow ? GL_MAX : GL_FUNC_ADD);
    if (kind == Run::Kind::Shadow) {
        glColorMask(false, false, false, true);
    } else if (kind == Run::Kind::ShadowArea) {
        // Lays the colour where the silhouettes are, and cleans the alpha for the next figure.
        glColorMask(true, true, true, true);
        glBlendFuncSeparate(GL_DST_ALPHA, GL_ONE_MINUS_DST_ALPHA, GL_ZERO, GL_ZERO);
    } else if (kind == Run::Kind::Kept) {
        glColorMask(true, true, true, true);
        glBlendFunc(GL_ONE, GL_ZERO);
    } else if (kind == Run::Kind::Ground) {
        glColorMask(true, true, true, true);
        glBlendFuncSeparate(GL_ONE, GL_ZERO, isScreen ? GL_ZERO : GL_ONE, GL_ZERO);
    } else {
        glColorMask(true, true, true, !isScreen);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    }
}

/// Lists are kept between frames. A picture that is drawn while another one is being made gets a list of its own.
class ListInUse {
public:
    ListInUse() {
        if (s_inUse == s_lists.size()) s_lists.push_back(std::make_unique<DrawList>());
        m_list = s_lists[s_inUse++].get();
    }
    ~ListInUse() { --s_inUse; }
    ListInUse(const ListInUse&) = delete;
    DrawList& operator*() const { return *m_list; }

private:
    static inline std::vector<std::unique_ptr<DrawList>> s_lists;
    static inline std::size_t s_inUse = 0;
    DrawList* m_list;
};

int s_lookedIn = -2;  // the last frame of which it is known who was seen
const world::OnReset s_onReset([] { s_lookedIn = -2; });

/// Pictures that were never drawn get their places after a round; then the list is made anew.
template <class Round>
void Complete(Round round) {
    constexpr int Most = 4;  // somebody may make a new one each time
    for (int i = 0; i < Most; ++i) {
        const int before = TextureStore::uploads;
        round();  // may draw another picture on the way, which takes all that is wanted with it
        TextureStore::UploadWanted();
        if (TextureStore::uploads == before) return;
    }
}

}  // namespace

/// Has it drawn anything? What it leaves behind when it throws must not cut the others.
bool Painter::Ask(Visual& visual, DrawList& list) {
    list.m_hasDrawn = false;
    Guarded("draw", [&] { visual.Draw(list); });
    list.m_openClips.clear();
    return list.m_hasDrawn;
}

std::vector<Visual*>& Painter::Visuals() {
    static auto* visuals = new std::vector<Visual*>;
    return *visuals;
}

void Painter::BeginFrame() {
    static const Name Rate("GlobalTimeScale");
    const float rate = Material::Global(Rate).x;
    std::erase(Visuals(), nullptr);
    TextureStore::CleanUp();
    MaterialStore::CleanUp();
    RenderTexture::CleanUp();
    Font::CleanUp();
    Side().current = (Side().current + 1) % 3;
    Side().buffers[Side().current].used = 0;
    Side().shaderTime = std::fmod(Side().shaderTime + clock::Delta() * (rate > 0 ? rate : 1), 3600.0);
}

int Painter::KnownEffects() { return int(Side().programs.size()); }

void Painter::Forget() {
    Gpu& gpu = Side();
    gpu.programs.clear();
    gpu.vertices = 0;
    for (auto& buffer : gpu.buffers) buffer = {};
}

void Painter::Begin(DrawList& list, const Canvas2D& canvas, const Mat4* view, Vec2 corner) {
    list.m_quads.clear();
    list.m_runs.clear();
    list.m_solids.clear();
    list.m_clips.clear();
    list.m_openClips.clear();
    list.m_pixels = canvas.size;
    list.m_corner = corner;
    list.m_isFlat = !view;
    list.m_hasWall = view && canvas.isScreen;
    list.m_distance = 0;
    if (view) {
        list.m_view = *view;
        return;
    }
    list.m_view = Mat4(1);
    list.m_view[0][0] = 2 / canvas.size.x;
    list.m_view[1][1] = 2 / canvas.size.y;
    list.m_view[2][2] = 0;
    list.m_view[3] = Vec4(Vec2(-1) - 2.f * corner / canvas.size, 0, 1);
}

/// Everything that a run needs before its quads can go out.
void Painter::GetReady(const Call& call, const Canvas2D& canvas) {
    const Run& run = *call.run;
    const EffectInfo* effect = run.effect ? run.effect : &EffectOf(run.kind);
    const Program& program = Use(effect);
    Mat4 view = call.list->m_view;
    if (canvas.isScreen)
        for (int column = 0; column < 4; ++column) view[column].y = -view[column].y;
    glUniformMatrix4fv(program.view, 1, false, glm::value_ptr(view));
    glUniform1i(program.triangles, run.kind == Run::Kind::Triangles);
    glUniform2f(program.pageSize, float(run.textures[0]->width), float(run.textures[0]->height));
    glUniform2f(program.screen, canvas.size.x, canvas.size.y);
    glUniform1f(program.top, canvas.isScreen ? canvas.size.y : 0);
    glUniform2f(program.time, Painter::Time().x, Painter::Time().y);
    const auto bind = [&](int unit, GLuint texture) {
        glActiveTexture(GL_TEXTURE0 + GLenum(unit));
        glBindTexture(GL_TEXTURE_2D_ARRAY, texture ? texture : Side().black.id);
    };
    bind(0, run.textures[0]->id);
    for (int unit = 1; unit < 4 && run.effect; ++unit) bind(unit, run.textures[unit] ? run.textures[unit]->id : 0);
    if (run.textures[1]) glUniform1f(program.ownLayer, float(run.textures[1]->layer));
    SetBlending(run.kind, canvas.isScreen);
}

Vec2 Painter::Time() { return {std::fmod(clock::Now(), 3600), Side().shaderTime}; }

void Painter::Paint(const std::vector<Call>& calls, const std::vector<Quad>& quads, const Canvas2D& canvas) {
    Gpu& gpu = Side();
    if (!gpu.vertices) {
        glGenVertexArrays(1, &gpu.vertices);
        glBindVertexArray(gpu.vertices);
        for (GLuint i = 0; i < 8; ++i) glEnableVertexAttribArray(i);
        gpu.black.Create(1, 1, 1, 1, GL_NEAREST);
        const std::uint8_t pixel[4] = {0, 0, 0, 0};
        glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, 0, 1, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
    }
    glBindVertexArray(gpu.vertices);
    const std::size_t first = Write(quads);
    MaterialStore::Upload();
    glBindFramebuffer(GL_FRAMEBUFFER, canvas.framebuffer);
    glViewport(0, 0, GLsizei(canvas.size.x), GLsizei(canvas.size.y));
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glEnable(GL_SCISSOR_TEST);

    auto& counts = device::Counting();
    counts.quads += int(quads.size());
    const Call* last = nullptr;
    for (const Call& call : calls) {
        const Area& area = call.area;
        glScissor(area.left, canvas.FirstRow(area), std::max(0, area.right - area.left),
                  std::max(0, area.high - area.low));
        if (!last || !last->HasStateOf(call)) GetReady(call, canvas);
        last = &call;
        const bool triangles = call.run->kind == Run::Kind::Triangles;
        PointAt(first + call.first, triangles);
        if (triangles)
            glDrawArrays(GL_TRIANGLES, 0, GLsizei(call.count));
        else
            glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(call.count));
        ++counts.calls;
    }
    glDisable(GL_SCISSOR_TEST);
    glColorMask(true, true, true, true);
    glBlendEquation(GL_FUNC_ADD);
}

static bool IsOn(const Visual& visual) { return visual.Visible && visual.IsEnabled(); }

void Painter::Gather(DrawList& list, const Camera& camera) {
    const Mat4 eye = camera.View();
    const Mat4 view = camera.Projection() * eye;
    const int frame = clock::Frame();
    auto& visuals = Visuals();
    Begin(list, camera.Target ? camera.Target->Canvas() : ScreenCanvas(), &view);
    if (!camera.Layers) return;
    for (std::size_t i = 0; i < visuals.size(); ++i) {
        Visual* visual = visuals[i];
        if (!visual || !visual->IsAlive() || !IsOn(*visual) || visual->IsOverlay()) continue;
        Object& object = visual->object();
        if (!object.IsActive() || !(camera.Layers >> object.Layer & 1)) continue;
        const Vec3 at(object.WorldMatrix()[3]);
        list.m_distance = eye[0][2] * at.x + eye[1][2] * at.y + eye[2][2] * at.z + eye[3][2];
        if (Ask(*visual, list)) visual->m_seenIn = frame;
    }
}

void Painter::GatherOverlay(DrawList& list) {
    auto& visuals = Visuals();
    Begin(list, ScreenCanvas(), nullptr);
    for (std::size_t i = 0; i < visuals.size(); ++i) {
        Visual* visual = visuals[i];
        if (!visual || !visual->IsAlive() || !IsOn(*visual) || !visual->IsOverlay() || !visual->object().IsActive())
            continue;
        if (Ask(*visual, list)) visual->m_seenIn = clock::Frame();
    }
}

bool Painter::HasLooked() { return s_lookedIn >= clock::Frame() - 1; }

void Painter::Look() {
    s_lookedIn = clock::Frame();
    ListInUse inUse;
    for (const Camera* camera : Cameras())
        if (camera->IsActiveAndEnabled() && (camera->Target || !IsScreenCovered())) Gather(*inUse, *camera);
    GatherOverlay(*inUse);
}

bool Painter::Prepare() {
    ListInUse inUse;
    const int stacks = TextureStore::stacks;
    for (const Camera* camera : Cameras())
        if (camera->IsActiveAndEnabled() && !camera->Target) Gather(*inUse, *camera);
    const bool isEnough = TextureStore::stacks != stacks;  // patterns of coats take as long as a page
    return TextureStore::UploadWanted(isEnough ? 0 : TextureStore::WorkOfFrame);
}

void Painter::UploadNew() {
    if (!TextureStore::hasNew) return;
    Look();
    TextureStore::UploadWanted();
    TextureStore::hasNew = false;
}

void Painter::DrawInto(RenderTexture& texture, const Camera& camera) {
    ListInUse inUse;
    const Meanwhile exact(TextureStore::isExact);
    Complete([&] { Gather(*inUse, camera); });
    Finish(texture, *inUse, camera.Background);
}

void Painter::DrawInto(RenderTexture& texture, Vec2 corner, const std::function<void(DrawList&)>& draw) {
    ListInUse inUse;
    const Meanwhile exact(TextureStore::isExact);
    Complete([&] {
        Begin(*inUse, texture.Canvas(), nullptr, corner);
        draw(*inUse);
    });
    Finish(texture, *inUse, {0, 0, 0, 0});
}

void Painter::Finish(RenderTexture& texture, DrawList& list, const Color& ground) {
    const KeptPicture::Layer layer{&list, ground};
    if (!texture.m_kept.Draw({&layer, 1}, texture.Canvas())) return;
    texture.m_stay.own->DropLevels();
    texture.m_stay.own->Changed();
}

void Painter::RehearseShadow(DrawList& list, const Box& area, const struct Paint& paint) {
    for (const auto kind : {Run::Kind::Shadow, Run::Kind::ShadowArea}) {
        list.Fill(area, Mat4(1), paint);
        if (!list.m_runs.empty()) list.m_runs.back().kind = kind;
    }
}

void Painter::GatherScreen(DrawList& list, const Camera* camera) {
    if (!camera) s_lookedIn = clock::Frame();
    Complete([&] { camera ? Gather(list, *camera) : GatherOverlay(list); });
}

}  // namespace engine
