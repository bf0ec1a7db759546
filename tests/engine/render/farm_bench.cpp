#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include <cmath>
#include <cstdlib>
#include <fstream>
#include <new>
#include <sstream>

#include "engine/base/clock.h"
#include "engine/render/camera.h"
#include "engine/render/device.h"
#include "engine/render/draw_list.h"
#include "engine/render/gl.h"
#include "engine/render/rig.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/texture_store.h"
#include "engine/scene/object.h"
#include "engine/scene/world.h"

using namespace engine;

// What a frame of a full farm costs the game's own thread: 100 walking characters of 20 parts, 60 rooms of 5 things,
// 300 elements of the interface, a third of them texts. Beside it a bare loop that moves and draws as many quads with
// plain GL calls, and the least that is possible: the same in one call.

// Where a driver draws in software, its pixels would hide all else. So the last step is left out here: whoever draws in
// this program calls these.
void glDrawArrays(GLenum, GLint, GLsizei) {}
void glDrawArraysInstanced(GLenum, GLint, GLsizei, GLsizei) {}

// Once a farm runs it takes no more memory: `allocations` must stay 0.
static long allocations = 0;
void* operator new(std::size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

namespace {

constexpr int Characters = 100, Parts = 20, Rooms = 60, Things = 5, Elements = 300;

bool Open() { return device::Open(1280, 720); }

std::string WalkingRig() {
    std::ostringstream rig;
    rig << "<rig unit='250'><bone name='b0' at='0,-200'>";
    for (int i = 1; i < Parts; ++i)
        rig << "<bone name='b" << i << "' at='" << i * 7 % 50 << "," << -i * 13 % 60 << "'/>";
    rig << "</bone>";
    for (int i = 0; i < Parts; ++i)
        rig << "<part name='p" << i << "' bone='b" << i << "' category='Part' label='part'/>";
    rig << "<library name='all'><label category='Part' name='part'/></library><clip name='Walk' length='1' "
           "loop='true'>";
    for (int i = 0; i < Parts; ++i) rig << "<turn bone='b" << i << "' keys='0:10 0.5:-10 1:10'/>";
    rig << "</clip></rig>";
    return rig.str();
}

class Walker : public Component {
    void Frame() override {
        m_time += clock::Delta();
        m_rig->ResetPose();
        m_rig->Apply("Walk", m_time);
        object().SetPosition(object().Position() + Vec3(clock::Delta() * 0.1f, 0, 0));
    }
    void Created() override { m_rig = object().Get<Rig>(); }
    Ref<Rig> m_rig;
    float m_time = 0;
};

/// As many elements as a full screen of panels has.
class Interface : public Visual {
    void Draw(DrawList& list) override {
        for (int i = 0; i < Elements; ++i) {
            const Vec2 at(20 + i % 20 * 60, 20 + i / 20 * 40);
            const Mat4 place(Vec4(1, 0, 0, 0), Vec4(0, 1, 0, 0), Vec4(0, 0, 1, 0), Vec4(at, 0, 1));
            if (i % 3) {
                list.Draw(*sprites::Find("part"), {Vec2(0), Vec2(56, 36)}, place, {Color{}, 0});
            } else {
                m_texts[i / 3].Set("12 480", m_style, {56, 36});
                list.Draw(m_texts[i / 3], place, {Color{}, 0});
            }
        }
    }
    bool IsOverlay() const override { return true; }
    TextBlock m_texts[Elements / 3];
    TextStyle m_style;
};

void BuildFarm() {
    std::vector<Picture> pages{Picture(64, 64, Color{}), Picture(64, 64, Color{}), Picture(64, 64, Color{})};
    sprites::Add("bench", pages,
                 {{.name = "part", .page = 0, .w = 64, .h = 64},
                  {.name = "part.mask", .page = 1, .w = 64, .h = 64},
                  {.name = "part.line", .page = 2, .w = 64, .h = 64}});
    rigs::Add("walker", WalkingRig());
    if (!fonts::Find("")) {
        std::ifstream file("/usr/share/fonts/opentype/cantarell/Cantarell-ExtraBold.otf", std::ios::binary);
        std::ostringstream bytes;
        bytes << file.rdbuf();
        fonts::Add("Cantarell", bytes.str());
    }
    Object& eye = Object::Make("Eye");
    eye.SetPosition({0, 0, -10});
    eye.Add<Camera>();
    for (int i = 0; i < Rooms; ++i)
        for (int thing = 0; thing < Things; ++thing) {
            Object& object = Object::Make("Room");
            object.SetPosition({i % 10 - 5, i / 10 - 3, 0});
            auto& sprite = object.Add<SpriteRenderer>();
            sprite.SetSprite("part");
            sprite.Order = thing - 10;
        }
    for (int i = 0; i < Characters; ++i) {
        Object& object = Object::Make("Character");
        object.SetPosition({i % 20 / 2.f - 5, i / 20 - 3, -1});
        auto& rig = object.Add<Rig>();
        rig.SetModel("walker");
        rig.Coat = Material::Make("Coat");
        rig.Order = i;
        object.Add<Walker>();
    }
    Object::Make("Interface").Add<Interface>();
}

void Frame() {
    clock::BeginFrame(1.0 / 60);
    world::Update();
    device::Draw();
    world::CleanUp();
}

void DrawAFarm(benchmark::State& state) {
    if (!Open()) return state.SkipWithError("no OpenGL");
    world::Reset();
    BuildFarm();
    for (int i = 0; i < 10; ++i) Frame();
    const long before = allocations;
    for (auto _ : state) Frame();
    state.counters["allocations"] = double(allocations - before);
    state.counters["quads"] = device::LastFrame().quads;
    state.counters["calls"] = device::LastFrame().calls;
    world::Reset();
}

struct BareQuad {
    float origin[3], right[3], up[3], uv[4], color[4];
};

/// The same picture by hand: each part is turned between two keys and laid on its body, then its shadow, line and
/// picture are written; rooms and elements stand still.
void MoveByHand(std::vector<BareQuad>& quads, float time) {
    BareQuad* quad = quads.data();
    for (int who = 0; who < Characters; ++who) {
        const float x = float(who % 20), y = float(who / 20);
        for (int part = 0; part < Parts; ++part) {
            const float phase = std::fmod(time + float(who * Parts + part) * 0.01f, 1.f);  // nobody walks in step
            const float angle = 0.17f - 0.34f * std::abs(phase - 0.5f), body = angle * 0.1f * float(part);
            const float c = std::cos(angle), s = std::sin(angle), bc = std::cos(body), bs = std::sin(body);
            const float right[] = {bc * c - bs * s, bs * c + bc * s},
                        at[] = {x + bc * float(part), y + bs * float(part)};
            for (int layer = 0; layer < 3; ++layer)
                *quad++ = {
                    {at[0], at[1], 0}, {right[0], right[1], 0}, {-right[1], right[0], 0}, {0, 0, 1, 1}, {1, 1, 1, 1}};
        }
        *quad++ = {{x, y, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1, 1}, {1, 1, 1, 1}};
    }
    for (int i = 0; quad < quads.data() + quads.size(); ++i)
        *quad++ = {{float(i % 20), float(i / 20), 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1, 1}, {1, 1, 1, 1}};
}

constexpr int BareQuads = Characters * (3 * Parts + 1) + Rooms * Things + Elements / 3 * 8;

/// Plain GL: each thing says where it is and is drawn. The drivers' own work for 7,000 calls is left out.
void BareLoop(benchmark::State& state) {
    if (!Open()) return state.SkipWithError("no OpenGL");
    const auto compile = [](GLenum kind, const char* code) {
        const GLuint shader = glCreateShader(kind);
        glShaderSource(shader, 1, &code, nullptr);
        glCompileShader(shader);
        return shader;
    };
    const GLuint program = glCreateProgram();
    glAttachShader(program,
                   compile(GL_VERTEX_SHADER,
                           "#version 300 es\nuniform vec3 p[3]; uniform vec4 uv; out vec2 at;"
                           "void main() { vec2 c = vec2(gl_VertexID & 1, gl_VertexID >> 1);"
                           "at = mix(uv.xy, uv.zw, c); gl_Position = vec4(p[0] + p[1] * c.x + p[2] * c.y, 1.0); }"));
    glAttachShader(program,
                   compile(GL_FRAGMENT_SHADER,
                           "#version 300 es\nprecision highp float; uniform vec4 color; in vec2 at; out vec4 o;"
                           "void main() { o = color * at.x; }"));
    glLinkProgram(program);
    glUseProgram(program);
    const GLint place = glGetUniformLocation(program, "p"), uv = glGetUniformLocation(program, "uv");
    const GLint color = glGetUniformLocation(program, "color");
    std::vector<BareQuad> quads(BareQuads);
    float time = 0;
    for (auto _ : state) {
        MoveByHand(quads, time = std::fmod(time + 1 / 60.f, 1.f));
        glClear(GL_COLOR_BUFFER_BIT);
        for (const BareQuad& quad : quads) {
            glUniform3fv(place, 3, quad.origin);
            glUniform4fv(uv, 1, quad.uv);
            glUniform4fv(color, 1, quad.color);
            glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
        }
    }
    state.counters["quads"] = BareQuads;
    glDeleteProgram(program);
}

/// The least that is possible: all of it goes out in one call, without order, clips or texts.
void BareBatch(benchmark::State& state) {
    if (!Open()) return state.SkipWithError("no OpenGL");
    std::vector<BareQuad> quads(BareQuads);
    GLuint arrays = 0, buffer = 0;
    glGenVertexArrays(1, &arrays);
    glBindVertexArray(arrays);
    glGenBuffers(1, &buffer);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    for (GLuint i = 0; i < 5; ++i) {
        glEnableVertexAttribArray(i);
        glVertexAttribPointer(i, i < 3 ? 3 : 4, GL_FLOAT, false, sizeof(BareQuad),
                              reinterpret_cast<void*>((i < 4 ? i * 3 : 13) * sizeof(float)));
        glVertexAttribDivisor(i, 1);
    }
    float time = 0;
    for (auto _ : state) {
        MoveByHand(quads, time = std::fmod(time + 1 / 60.f, 1.f));
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(quads.size() * sizeof(BareQuad)), quads.data(), GL_STREAM_DRAW);
        glClear(GL_COLOR_BUFFER_BIT);
        glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, BareQuads);
    }
    state.counters["quads"] = BareQuads;
    glDeleteBuffers(1, &buffer);
    glDeleteVertexArrays(1, &arrays);
}

/// A full page of sprites on its way to the screen: start-up waits for it.
void UploadAPage(benchmark::State& state) {
    if (!Open()) return state.SkipWithError("no OpenGL");
    const Picture page(2048, 2048, Color{1, 0.5f, 0, 0.5f});
    for (auto _ : state) {
        auto texture = Texture::Make(page);
        TextureStore::Array(*texture);
        TextureStore::UploadWanted();
        texture = nullptr;
        TextureStore::CleanUp();  // as each frame does
    }
}

BENCHMARK(UploadAPage)->Unit(benchmark::kMillisecond);
BENCHMARK(DrawAFarm)->Unit(benchmark::kMillisecond);
BENCHMARK(BareLoop)->Unit(benchmark::kMillisecond);
BENCHMARK(BareBatch)->Unit(benchmark::kMillisecond);

}  // namespace
