// Repeats and moves the picture within its own frame: clouds, water, a conveyor.
#pragma moves(_Offset.z, _Offset.w)
uniform vec4 _Offset;  // and how far it moves in a second
uniform vec4 _Tiling = vec4(1.0);

vec4 Effect() {
    vec2 at = fract(vAt * _Tiling.xy + _Offset.xy + _Offset.zw * uTime.x);
    return Page(vec3(mix(vRect.xy, vRect.zw, at), vUv.z)) * vColor;
}
