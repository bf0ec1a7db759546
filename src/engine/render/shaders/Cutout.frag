// Darkens the whole screen but for up to three circles or rectangles. Both x and y count in screen widths. With a rim,
// a frill of paper lies around each hole; _Unit is the width of one unit of the interface, by which it is cut.
uniform vec4 _PosSize;
uniform vec4 _PosSize1;
uniform vec4 _PosSize2;
uniform float _RectMode;
uniform float _RectMode1;
uniform float _RectMode2;
uniform float _Radius;
uniform float _Radius1;
uniform float _Radius2;
uniform float _Rim;
uniform float _Unit = 0.00078125;  // 1 / 1280
uniform vec4 _BGColor = vec4(0.208, 0.125, 0.173, 0.6);
uniform vec4 _RimColor = vec4(0.973, 0.816, 0.467, 1.0);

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
    float unit = _Unit, soft = 0.75 / (uScreen.x * unit);
    reach /= unit;
    vec2 at = (Pixel() / uScreen.x - hole.xy) / unit;
    float corner = isBox > 0.5 ? min(26.0, min(reach.x, reach.y)) : reach.x;
    float far = Beyond(at, reach, corner);
    if (_Rim > 0.5 && far < 60.0) {
        vec3 rim = _RimColor.rgb;
        paper = mix(paper, vec4(rim, 1.0), 0.26 * Cover(BeyondFrill(at, reach + 26.0, corner + 26.0, 46.0), soft));
        float shade = Cover(BeyondFrill(at + vec2(-1.5, 2.5), reach + 7.0, corner + 7.0, 25.0), 3.0);
        paper = mix(paper, vec4(_BGColor.rgb, 1.0), 0.3 * shade);
        paper = mix(paper, vec4(rim, 1.0), Cover(BeyondFrill(at, reach + 7.0, corner + 7.0, 25.0), soft));
        paper = mix(paper, vec4(1.0, 0.976, 0.933, 1.0), Cover(far - 4.5, soft));
    }
    return paper * (1.0 - Cover(far, soft));
}
vec4 Effect() {
    vec4 paper = vec4(_BGColor.rgb, 1.0) * _BGColor.a;
    paper = Cut(paper, _PosSize, _RectMode, _Radius);
    paper = Cut(paper, _PosSize1, _RectMode1, _Radius1);
    return Cut(paper, _PosSize2, _RectMode2, _Radius2) * vColor.a;
}
