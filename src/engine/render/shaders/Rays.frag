// _Count rays meet in the middle of the rectangle; their ends are round.
uniform float _Count = 16.0;

vec4 Effect() {
    vec2 from = vAt * 2.0 - 1.0;
    float away = length(from), part = 6.2831853 / _Count;
    float off = abs(fract(atan(from.y, from.x) / part) - 0.5);             // from the middle of the ray, in rays
    float soft = max(fwidth(away), 0.0001);
    float beside = (off - 0.25) * part * away;
    float end = 0.92 + 0.08 * sqrt(max(0.0, 1.0 - off * off * 16.0));
    return Page(vUv) * vColor * smoothstep(soft, -soft, beside) * smoothstep(end + soft, end - soft, away);
}
