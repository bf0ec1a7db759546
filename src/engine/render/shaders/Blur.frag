// The mean of 49 places, up to _Blur pixels away.
uniform float _Blur = 6.0;

vec4 Effect() {
    vec4 sum = vec4(0.0);
    for (int y = -3; y <= 3; ++y)
        for (int x = -3; x <= 3; ++x)
            sum += Page(vec3(clamp(vUv.xy + vec2(x, y) * _Blur / (3.0 * vPageSize), min(vRect.xy, vRect.zw), max(vRect.xy, vRect.zw)), vUv.z));
    return sum / 49.0 * vColor;
}
