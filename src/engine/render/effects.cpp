#include <unordered_map>

#include "engine/base/log.h"
#include "engine/render/gl.h"

// What the code of an effect can use:
//   Page(uv)  the sprite's own pixels        vUv  where in the page
//   Mask()    its mask                       vAt  0..1 over the quad, from the lower left
//   Pixel()   where on the screen, from its lower left corner; uScreen is its size
//   Other(uv) the material's own texture     uStackA, uStackB  its stacks
//   m[row]    the material's values          vColor  tint, times alpha
//   vPageSize  of the page, in pixels of the drawing: that may lie there smaller
//   uTime     seconds: game, game / time scale; name the values that make it count as `speeds`
//
// Colours carry their alpha already multiplied in, from the page to the result.
// Row 7 belongs to the own texture.

namespace engine {
namespace {

constexpr int All = 4;

/// The coat of an alpaca. Red of the mask is wool, yellow wool with ornament, green hair and tail, blue the short hair
/// of face and shins. The gradient lays the second and third colour over the wool, the pattern an ornament. Who is
/// _Shorn has short hair everywhere.
const char* Coat = R"(
vec3 Spread(vec4 gradient) {   // red is the share; blue without green: it goes on to the third colour
    vec3 two = mix(m[0].rgb, m[1].rgb, gradient.r);
    vec3 three = gradient.r < 0.5 ? mix(m[0].rgb, m[1].rgb, gradient.r * 2.0) : mix(m[1].rgb, m[2].rgb, gradient.r * 2.0 - 1.0);
    return gradient.b - gradient.g > 0.5 ? three : two;
}
vec4 Effect() {
    vec4 paper = Page(vUv);
    vec3 mask = Mask().rgb;
    float untinted = min(mask.r, min(mask.g, mask.b));
    mask -= untinted;
    float ornamented = min(mask.r, mask.g);
    mask.g -= ornamented;

    vec2 at = vAt * (vRect.zw - vRect.xy) * vPageSize / m[6].x;   // y goes down, as in the ornaments' drawings
    float drift = uTime.y * m[5].x * 0.1;
    float slice = m[3].x;
    vec3 wool = Spread(texture(uStackA, vec3(vAt.x, 1.0 - vAt.y + uTime.y * m[5].y * 0.05, slice))), fleece = wool;
    const float Stripes = 7.0;   // only they may stand as well as lie: hearts, drops and moons have a top
    vec2 other = m[3].y == Stripes ? at.yx : vec2(-at.x, at.y);
    vec2 tile = (m[3].w > 0.5 ? other : at) * max(m[4].w, 1.0) * 0.8 + vec2(m[4].z * 0.1 + drift, m[4].z * 0.07);
    float strength = m[4].y > 0.0 ? min(0.85 + 0.05 * m[4].y, 1.0) : 0.0;   // halfway between two colours lies grey
    vec2 ornament = texture(uStackB, vec3(tile, m[3].y)).rg * strength * ornamented;
    vec3 second = m[4].x > 0.5 || mod(tile.y, 1.0) < 0.5 ? m[1].rgb : m[2].rgb;   // simple, or every other row in the third colour
    vec3 third = m[3].z > 0.5 ? m[2].rgb : second;
    // Where the ground has the ornament's own colour, the ornament takes the first one.
    if (distance(wool, second) < 0.25) second = m[0].rgb;
    if (distance(wool, third) < 0.25) third = m[0].rgb;
    wool = mix(mix(wool, second, ornament.r), third, ornament.g);

    vec3 hair = mix(m[1].rgb, m[7].rgb, m[7].a);
    float light = dot(fleece, vec3(0.3, 0.59, 0.11));                      // eyes and mouth need light paper that is not the wool's
    vec3 face = light < 0.45 ? vec3(0.937, 0.8, 0.62) : distance(fleece, vec3(0.98, 0.894, 0.765)) < 0.25 && fleece.b < 0.9 ? vec3(1.0, 0.976, 0.933) : vec3(0.98, 0.894, 0.765);
    if (m[5].z > 0.5) wool = face;
    float sum = mask.r + mask.g + mask.b + untinted;
    vec3 coat = sum > 0.01 ? (wool * mask.r + hair * mask.g + face * mask.b + untinted) / sum : vec3(1.0);
    return vec4(paper.rgb * coat, paper.a) * vColor;
})";

/// Darkens the whole screen but for up to three circles or rectangles. Both x and y count in screen widths. With a rim,
/// a frill of paper lies around each hole; _Unit is the width of one unit of the interface, by which it is cut.
const char* Cutout = R"(
float Beyond(vec2 at, vec2 reach, float corner) {
    vec2 over = abs(at) - reach + corner;
    return length(max(over, 0.0)) + min(max(over.x, over.y), 0.0) - corner;
}
// The same for an edge of bumps. They are counted from the middle of each side, so that all four quarters are alike.
float BeyondFrill(vec2 at, vec2 reach, float corner, float bump) {
    vec2 straight = reach - corner, over = abs(at) - straight;
    float far = Beyond(at, reach, corner), arc = corner * 1.5708;
    bool isBent = over.x > 0.0 && over.y > 0.0;
    float along = isBent ? straight.y + corner * atan(over.y, over.x)
                : over.x > over.y ? abs(at.y) : straight.y + arc + straight.x - abs(at.x);
    float quarter = straight.x + straight.y + arc;
    bump = quarter / max(1.0, floor(quarter / bump + 0.5));
    float off = (fract(along / bump) - 0.5) * bump;
    if (isBent) off *= (corner + far) / corner;
    return min(far, length(vec2(off, far + 0.33 * bump)) - 0.6 * bump);
}
float Cover(float beyond, float soft) { return smoothstep(soft, -soft, beyond); }
vec4 Cut(vec4 paper, vec4 hole, float isBox, float radius) {
    vec2 reach = isBox > 0.5 ? hole.zw * 0.5 : vec2(radius);
    if (min(reach.x, reach.y) <= 0.0) return paper;
    float unit = m[4].w, soft = 0.75 / (uScreen.x * unit);
    reach /= unit;
    vec2 at = (Pixel() / uScreen.x - hole.xy) / unit;
    float corner = isBox > 0.5 ? min(26.0, min(reach.x, reach.y)) : reach.x;
    float far = Beyond(at, reach, corner);
    if (m[3].w > 0.5 && far < 60.0) {
        vec3 rim = m[6].rgb;
        paper = mix(paper, vec4(rim, 1.0), 0.26 * Cover(BeyondFrill(at, reach + 26.0, corner + 26.0, 46.0), soft));
        float shade = Cover(BeyondFrill(at + vec2(-1.5, 2.5), reach + 7.0, corner + 7.0, 25.0), 3.0);
        paper = mix(paper, vec4(m[5].rgb, 1.0), 0.3 * shade);
        paper = mix(paper, vec4(rim, 1.0), Cover(BeyondFrill(at, reach + 7.0, corner + 7.0, 25.0), soft));
        paper = mix(paper, vec4(1.0, 0.976, 0.933, 1.0), Cover(far - 4.5, soft));
    }
    return paper * (1.0 - Cover(far, soft));
}
vec4 Effect() {
    vec4 paper = vec4(m[5].rgb, 1.0) * m[5].a;
    paper = Cut(paper, m[0], m[3].x, m[4].x);
    paper = Cut(paper, m[1], m[3].y, m[4].y);
    return Cut(paper, m[2], m[3].z, m[4].z) * vColor.a;
})";

const char* Progress = R"(
vec4 Effect() {
    float at = m[0].y > 0.5 ? atan(0.5 - vAt.x, 0.5 - vAt.y) / 6.2831853 + 0.5 : vAt.x;
    vec4 paper = Page(vUv);
    return at < m[0].x ? paper * vColor : paper * vec4(m[1].rgb, 1.0) * m[1].a * vColor.a;
})";

/// Round holes are punched into the paper and grow until nothing is left, from the lower left to the upper right.
const char* Dissolve = R"(
vec4 Effect() {
    vec2 size = abs(vRect.zw - vRect.xy) * vPageSize;
    vec2 grid = vAt * size / max(size.x, size.y) * m[0].y;
    grid.x += 0.5 * mod(floor(grid.y), 2.0);
    float chance = fract(sin(dot(floor(grid), vec2(12.9898, 78.233))) * 43758.5453);
    float grown = clamp((m[0].x - (vAt.x + vAt.y) * 0.25 - chance * 0.25) * 4.0, 0.0, 1.0) * 0.75;
    float away = length(fract(grid) - 0.5) - grown, soft = fwidth(grid.y);
    if (grown <= 0.0) away = 1.0;
    vec4 paper = Page(vUv) * vColor;
    vec4 rim = vec4(m[1].rgb, 1.0) * paper.a;
    return mix(rim, paper, smoothstep(0.08, 0.08 + soft, away)) * smoothstep(0.0, soft, away);
})";

const char* Rarity = R"(
vec4 Effect() {
    vec4 paper = Page(vUv) * vColor;
    return vec4(paper.rgb * m[0].rgb, paper.a) * m[0].a;
})";

/// One picture of a sheet, counted from the upper left in rows.
const char* Sheet = R"(
vec4 Effect() {
    float index = floor(m[0].x + 0.5);
    vec2 grid = max(m[0].yz, 1.0);
    vec2 cell = vec2(mod(index, grid.x), floor(index / grid.x));
    vec2 at = (cell + vec2(vAt.x, 1.0 - vAt.y)) / grid;
    return Page(vec3(mix(vRect.xw, vRect.zy, at), vUv.z)) * vColor;
})";

/// With _Round a ring lies in the lower half, as wide as half the picture. It cuts the face up to a little above its
/// middle; hair and hats look out.
const char* Portrait = R"(
vec4 Effect() {
    float x = m[0].x > 0.5 ? vRect.x + vRect.z - vUv.x : vUv.x;
    vec4 face = Page(vec3(x, vUv.yz)) * vColor;
    if (m[0].y <= 0.0) return face;
    float away = length(vAt * 4.0 - vec2(2.0, 1.0)), soft = fwidth(away);
    return face * max(smoothstep(1.0, 1.0 - 1.5 * soft, away), smoothstep(0.34, 0.36, vAt.y));
})";

/// Wool that was shorn off shows what lies below; green of the mask is shorn, red its rim. With _Shorn it is what lies
/// below, seen only where the wool is gone.
const char* Shear = R"(
vec4 Effect() {
    // However coarse the mask is, the edge is cut smoothly.
    vec2 at = vAt + m[0].xy, near = 0.7 / vec2(textureSize(uOwn, 0).xy), across = vec2(near.x, -near.y);
    vec4 mask = (2.0 * Other(at) + Other(at + near) + Other(at - near) + Other(at + across) + Other(at - across)) / 6.0;
    vec4 paper = Page(vUv) * vColor;
    float soft = max(fwidth(mask.g), 0.001);
    if (m[1].x > 0.5) return paper * smoothstep(0.5 - 3.0 * soft, 0.5 - soft, mask.g);
    paper.rgb *= 1.0 - 0.35 * mask.r;
    return paper * smoothstep(0.5 + soft, 0.5 - soft, mask.g);
})";

/// A paper sheet with a scalloped hole that closes as _Blend goes to 1.
const char* Fade = R"(
vec4 Effect() {
    vec2 from = (Pixel() - uScreen.xy * 0.5) / length(uScreen.xy * 0.5);
    float wave = abs(sin(atan(from.y, from.x) * 9.0)) * 0.05;
    float open = (1.0 - m[0].x) * 1.07;
    float closed = m[0].x >= 1.0 ? 1.0 : smoothstep(0.0, 0.004, length(from) + wave - open);
    return Page(vUv) * vColor * closed;
})";

const char* Video = R"(
vec4 Effect() { return mix(Page(vUv), Other(vAt), m[0].x) * vColor; })";

/// _Count rays meet in the middle of the rectangle; their ends are round.
const char* Rays = R"(
vec4 Effect() {
    vec2 from = vAt * 2.0 - 1.0;
    float away = length(from), part = 6.2831853 / m[0].x;
    float off = abs(fract(atan(from.y, from.x) / part) - 0.5);             // from the middle of the ray, in rays
    float soft = max(fwidth(away), 0.0001);
    float beside = (off - 0.25) * part * away;
    float end = 0.92 + 0.08 * sqrt(max(0.0, 1.0 - off * off * 16.0));
    return Page(vUv) * vColor * smoothstep(soft, -soft, beside) * smoothstep(end + soft, end - soft, away);
})";

const char* Drag = R"(
vec4 Effect() {
    vec4 paper = Page(vUv) * vColor;
    return vec4(mix(paper.rgb, m[0].rgb * paper.a, m[0].a), paper.a);
})";

const char* Blur = R"(
vec4 Effect() {
    vec4 sum = vec4(0.0);
    for (int y = -3; y <= 3; ++y)
        for (int x = -3; x <= 3; ++x)
            sum += Page(vec3(clamp(vUv.xy + vec2(x, y) * m[0].x / (3.0 * vPageSize), min(vRect.xy, vRect.zw), max(vRect.xy, vRect.zw)), vUv.z));
    return sum / 49.0 * vColor;
})";

/// Repeats and moves the picture within its own frame: clouds, water, a conveyor.
const char* Scroll = R"(
vec4 Effect() {
    vec2 at = fract(vAt * m[1].xy + m[0].xy + m[0].zw * uTime.x);
    return Page(vec3(mix(vRect.xy, vRect.zw, at), vUv.z)) * vColor;
})";

const std::vector<EffectInfo>& Effects() {
    using Slot = EffectInfo::Slot;
    static const std::vector<EffectInfo> effects = {
        {"Sprite", "vec4 Effect() { return Page(vUv) * vColor; }", {}, {}},
        {"Coat",
         Coat,
         {{"_Color0", 0, All, Vec4(1)},
          {"_Color1", 1, All, Vec4(1)},
          {"_Color2", 2, All, Vec4(1)},
          {"_GradientIndex", 3, 0},
          {"_PatternIndex", 3, 1},
          {"_ThreeColorPattern", 3, 2},
          {"_PatternSwitch", 3, 3},
          {"_SimplePatternSwitch", 4, 0},
          {"_Pattern_Strength", 4, 1},
          {"_Pattern_Offset", 4, 2},
          {"_Pattern_Tilling", 4, 3},
          {"_Pattern_Speed_Global", 5, 0},
          {"_Pattern_Speed", 5, 1},
          {"_Shorn", 5, 2},
          {"_Rim", 5, 3},  // 1: paper is left round the whole figure
          {"_Coat_Size", 6, 0, Vec4(400)},
          {"_Hair", 7, All, Vec4(0)}},
         {{"_GradientTexture", Slot::StackA}, {"_PatternTexture", Slot::StackB}},
         {{5, 0}, {5, 1}}},
        {"Cutout",
         Cutout,
         {{"_PosSize", 0, All},
          {"_PosSize1", 1, All},
          {"_PosSize2", 2, All},
          {"_RectMode", 3, 0},
          {"_RectMode1", 3, 1},
          {"_RectMode2", 3, 2},
          {"_Radius", 4, 0},
          {"_Radius1", 4, 1},
          {"_Radius2", 4, 2},
          {"_Rim", 3, 3},
          {"_Unit", 4, 3, Vec4(1 / 1280.0f)},
          {"_BGColor", 5, All, Vec4(0.208f, 0.125f, 0.173f, 0.6f)},
          {"_RimColor", 6, All, Vec4(0.973f, 0.816f, 0.467f, 1)}},
         {}},
        {"Progress",
         Progress,
         {{"_Percentage", 0, 0}, {"_Radial", 0, 1}, {"_BackColor", 1, All, Vec4(0.937f, 0.8f, 0.62f, 1)}},
         {}},
        {"Dissolve",
         Dissolve,
         {{"_Dissolve", 0, 0}, {"_Holes", 0, 1, Vec4(20)}, {"_EdgeColor", 1, All, Vec4(1, 0.976f, 0.933f, 1)}},
         {}},
        {"Rarity", Rarity, {{"_RarityColor", 0, All, Vec4(1)}}, {}},
        {"Sheet", Sheet, {{"_spriteIdx", 0, 0}, {"_Columns", 0, 1, Vec4(8)}, {"_Rows", 0, 2, Vec4(8)}}, {}, {}, true},
        {"Portrait", Portrait, {{"_Swap", 0, 0}, {"_Round", 0, 1}}, {}},
        {"Shear", Shear, {{"_Shorn", 1, 0}}, {{"_Blend", Slot::Own, 0}}},
        {"Fade", Fade, {{"_Blend", 0, 0}}, {}},
        {"Video", Video, {{"_Alpha", 0, 0, Vec4(1)}}, {{"_BlendTex", Slot::Own}}},
        {"Rays", Rays, {{"_Count", 0, 0, Vec4(16)}}, {}},
        {"Drag", Drag, {{"_DragColor", 0, All}}, {}},
        {"Blur", Blur, {{"_Blur", 0, 0, Vec4(6)}}, {}},
        {"Scroll", Scroll, {{"_Offset", 0, All}, {"_Tiling", 1, All, Vec4(1)}}, {}, {{0, 2}, {0, 3}}},
    };
    return effects;
}

}  // namespace

const EffectInfo& EffectInfo::Find(const std::string& name) {
    for (const EffectInfo& effect : Effects())
        if (effect.name == name) return effect;
    log::Warning("No effect is called \"" + name + "\"; it is drawn plain");
    return Effects().front();
}

}  // namespace engine
