// Up to _Percentage, a share, it has its own colours: from the left, or round from below.
uniform float _Percentage;
uniform float _Radial;
uniform vec4 _BackColor = vec4(0.937, 0.8, 0.62, 1.0);

vec4 Effect() {
    float at = _Radial > 0.5 ? atan(0.5 - vAt.x, 0.5 - vAt.y) / 6.2831853 + 0.5 : vAt.x;
    vec4 paper = Page(vUv);
    return at < _Percentage ? paper * vColor : paper * vec4(_BackColor.rgb, 1.0) * _BackColor.a * vColor.a;
}
