// A paper sheet with a scalloped hole that closes as _Blend goes to 1.
uniform float _Blend;

vec4 Effect() {
    vec2 from = (Pixel() - uScreen.xy * 0.5) / length(uScreen.xy * 0.5);
    float wave = abs(sin(atan(from.y, from.x) * 9.0)) * 0.05;
    float open = (1.0 - _Blend) * 1.07;
    float closed = _Blend >= 1.0 ? 1.0 : smoothstep(0.0, 0.004, length(from) + wave - open);
    return Page(vUv) * vColor * closed;
}
