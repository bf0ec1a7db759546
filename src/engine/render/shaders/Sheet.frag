// One picture of a sheet, counted from the upper left in rows.
#pragma part
uniform float _spriteIdx;
uniform float _Columns = 8.0;
uniform float _Rows = 8.0;

vec4 Effect() {
    float index = floor(_spriteIdx + 0.5);
    vec2 grid = max(vec2(_Columns, _Rows), 1.0);
    vec2 cell = vec2(mod(index, grid.x), floor(index / grid.x));
    vec2 at = (cell + vec2(vAt.x, 1.0 - vAt.y)) / grid;
    return Page(vec3(mix(vRect.xw, vRect.zy, at), vUv.z)) * vColor;
}
