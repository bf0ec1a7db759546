#version 300 es
// The corners of a quad. Materials lie in one texture, a row each; an effect that has values takes them along.
precision highp float;
layout(location = 0) in vec3 aOrigin;  // of the lower left corner, and the ways to the others
layout(location = 1) in vec3 aRight;
layout(location = 2) in vec3 aUp;
layout(location = 3) in vec4 aUv;      // left, lower, right and upper edge in the page
layout(location = 4) in vec2 aMask;    // left and lower edge of the mask; of a triangle the place of its corner
layout(location = 5) in uvec2 aLayers; // of the page, with the picture's size there, and of the mask
layout(location = 6) in uint aMaterial;
layout(location = 7) in vec4 aColor;
uniform mat4 uView;
uniform bool uTriangles;
uniform vec2 uPageSize;
uniform highp sampler2D uValues;
out vec3 vUv;
out vec2 vAt;
out vec4 vColor;
flat out vec4 vRect;
flat out vec3 vMask;
#ifdef VALUES
flat out vec4 m[8];
flat out vec2 vPageSize;
#endif

void main() {
    vec2 corner = uTriangles ? aMask : vec2(gl_VertexID & 1, gl_VertexID >> 1 & 1);
    gl_Position = uView * vec4(aOrigin + aRight * corner.x + aUp * corner.y, 1.0);
    vUv = vec3(mix(aUv.xy, aUv.zw, corner), float(aLayers.x & 63u));
    vAt = corner;
    vColor = vec4(aColor.rgb * aColor.a, aColor.a);
    vRect = aUv;
    vMask = vec3(aMask, uTriangles ? 255.0 : float(aLayers.y));
#ifdef VALUES
    vPageSize = uPageSize * float(1u << (aLayers.x >> 6));
    for (int i = 0; i < 8; ++i) m[i] = texelFetch(uValues, ivec2(i, int(aMaterial)), 0);
#endif
}
