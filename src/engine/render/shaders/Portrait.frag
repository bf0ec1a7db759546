// With _Round a ring lies in the lower half, as wide as half the picture. It cuts the face up to a little above its
// middle; hair and hats look out. Behind the ring hair hangs down, lowest at the back of the head: all look to the left.
uniform float _Swap;
uniform float _Round;

vec4 Effect() {
    float x = _Swap > 0.5 ? vRect.x + vRect.z - vUv.x : vUv.x;
    vec4 face = Page(vec3(x, vUv.yz)) * vColor;
    if (_Round <= 0.0) return face;
    float away = length(vAt * 4.0 - vec2(2.0, 1.0)), soft = 1.5 * fwidth(away), rim = 1.15;
    float within = smoothstep(1.0, 1.0 - soft, away), above = smoothstep(0.34, 0.36, vAt.y);
    float behind = smoothstep(rim, rim + soft, away) * smoothstep(0.3, 0.32, vAt.y + 0.26 * vAt.x);
    return face * max(within, max(above, behind));
}
