// Wool that was shorn off shows what lies below; green of the mask is shorn, red its rim. With _Shorn it is what lies
// below, seen only where the wool is gone.
uniform float _Shorn;
uniform sampler2D _Blend;
uniform vec2 _Blend_Offset;

vec4 Effect() {
    // However coarse the mask is, the edge is cut smoothly.
    vec2 at = vAt + _Blend_Offset, near = 0.7 / vec2(textureSize(_Blend, 0).xy), across = vec2(near.x, -near.y);
    vec4 mask = (2.0 * Other(at) + Other(at + near) + Other(at - near) + Other(at + across) + Other(at - across)) / 6.0;
    vec4 paper = Page(vUv) * vColor;
    float soft = max(fwidth(mask.g), 0.001);
    if (_Shorn > 0.5) return paper * smoothstep(0.5 - 3.0 * soft, 0.5 - soft, mask.g);
    paper.rgb *= 1.0 - 0.35 * mask.r;
    return paper * smoothstep(0.5 + soft, 0.5 - soft, mask.g);
}
