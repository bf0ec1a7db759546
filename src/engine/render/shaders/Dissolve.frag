// Round holes are punched into the paper and grow until nothing is left, from the lower left to the upper right.
uniform float _Dissolve;
uniform float _Holes = 20.0;
uniform vec4 _EdgeColor = vec4(1.0, 0.976, 0.933, 1.0);

vec4 Effect() {
    vec2 size = abs(vRect.zw - vRect.xy) * vPageSize;
    vec2 grid = vAt * size / max(size.x, size.y) * _Holes;
    grid.x += 0.5 * mod(floor(grid.y), 2.0);
    float chance = fract(sin(dot(floor(grid), vec2(12.9898, 78.233))) * 43758.5453);
    float grown = clamp((_Dissolve - (vAt.x + vAt.y) * 0.25 - chance * 0.25) * 4.0, 0.0, 1.0) * 0.75;
    float away = length(fract(grid) - 0.5) - grown, soft = fwidth(grid.y);
    if (grown <= 0.0) away = 1.0;
    vec4 paper = Page(vUv) * vColor;
    vec4 rim = vec4(_EdgeColor.rgb, 1.0) * paper.a;
    return mix(rim, paper, smoothstep(0.08, 0.08 + soft, away)) * smoothstep(0.0, soft, away);
}
