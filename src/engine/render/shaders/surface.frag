#version 300 es
// What each effect can use. Colours carry their alpha already multiplied in, from the page to the result.
precision highp float;
precision highp sampler2DArray;
in vec3 vUv;         // where in the page, and which one
in vec2 vAt;         // 0 to 1 over the quad, from its lower left corner
in vec4 vColor;      // its tint
flat in vec4 vRect;  // left, lower, right and upper edge of its picture in the page
flat in vec3 vMask;
uniform sampler2DArray uPage;
uniform vec2 uScreen;  // its size in pixels
uniform float uTop;
out vec4 oColor;

/// Where on the screen, from its lower left corner.
vec2 Pixel() { return vec2(gl_FragCoord.x, abs(uTop - gl_FragCoord.y)); }
/// The picture itself.
vec4 Page(vec3 uv) { return texture(uPage, uv); }

#ifdef VALUES
flat in vec4 m[8];         // of the material, by the names that the effect gives them; the last may belong to uOwn
flat in vec2 vPageSize;    // in pixels of the drawing: that may lie there smaller
uniform sampler2DArray uOwn;
uniform sampler2DArray uStackA;
uniform sampler2DArray uStackB;
uniform float uOwnLayer;
uniform vec2 uTime;        // in seconds: of the game, and these over the time scale

/// The material's own texture, from its lower left corner.
vec4 Other(vec2 at) { return texture(uOwn, vec3(mix(m[7].xy, m[7].zw, at), uOwnLayer)); }
/// Which colour of a coat goes where.
vec4 Mask() {
    vec4 mask = Page(vec3(vMask.xy + vUv.xy - vRect.xy, vMask.z));  // outside of any branch: it needs its neighbours
    return vMask.z > 254.5 ? vec4(1.0) : mask;
}
#endif
