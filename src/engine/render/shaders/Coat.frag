// The coat of an alpaca. Red of the mask is wool, yellow wool with ornament, green hair and tail, blue the short hair
// of face and shins. The gradient lays the second and third colour over the wool, the pattern an ornament. Who is
// _Shorn has short hair everywhere.
#pragma moves(_Pattern_Speed_Global, _Pattern_Speed)
uniform vec4 _Color0 = vec4(1.0);
uniform vec4 _Color1 = vec4(1.0);
uniform vec4 _Color2 = vec4(1.0);
uniform float _GradientIndex;
uniform float _PatternIndex;
uniform float _ThreeColorPattern;
uniform float _PatternSwitch;
uniform float _SimplePatternSwitch;
uniform float _Pattern_Strength;
uniform float _Pattern_Offset;
uniform float _Pattern_Tilling;
uniform float _Pattern_Speed_Global;
uniform float _Pattern_Speed;
uniform float _Shorn;
uniform float _Rim;  // 1: paper is left round the whole figure
uniform float _Coat_Size = 400.0;
uniform vec4 _Hair;  // in place of the second colour, as far as its alpha says
uniform sampler2DArray _GradientTexture;
uniform sampler2DArray _PatternTexture;

vec3 Spread(vec4 gradient) {   // red is the share; blue without green: it goes on to the third colour
    vec3 two = mix(_Color0.rgb, _Color1.rgb, gradient.r);
    vec3 three = gradient.r < 0.5 ? mix(_Color0.rgb, _Color1.rgb, gradient.r * 2.0) : mix(_Color1.rgb, _Color2.rgb, gradient.r * 2.0 - 1.0);
    return gradient.b - gradient.g > 0.5 ? three : two;
}
vec4 Effect() {
    vec4 paper = Page(vUv);
    vec3 mask = Mask().rgb;
    float untinted = min(mask.r, min(mask.g, mask.b));
    mask -= untinted;
    float ornamented = min(mask.r, mask.g);
    mask.g -= ornamented;

    vec2 at = vAt * (vRect.zw - vRect.xy) * vPageSize / _Coat_Size;   // y goes down, as in the ornaments' drawings
    float drift = uTime.y * _Pattern_Speed_Global * 0.1;
    float slice = _GradientIndex;
    vec3 wool = Spread(texture(_GradientTexture, vec3(vAt.x, 1.0 - vAt.y + uTime.y * _Pattern_Speed * 0.05, slice))), fleece = wool;
    const float Stripes = 7.0;   // only they may stand as well as lie: hearts, drops and moons have a top
    vec2 other = _PatternIndex == Stripes ? at.yx : vec2(-at.x, at.y);
    vec2 tile = (_PatternSwitch > 0.5 ? other : at) * max(_Pattern_Tilling, 1.0) * 0.8 + vec2(_Pattern_Offset * 0.1 + drift, _Pattern_Offset * 0.07);
    float strength = _Pattern_Strength > 0.0 ? min(0.85 + 0.05 * _Pattern_Strength, 1.0) : 0.0;   // halfway between two colours lies grey
    vec2 ornament = texture(_PatternTexture, vec3(tile, _PatternIndex)).rg * strength * ornamented;
    vec3 second = _SimplePatternSwitch > 0.5 || mod(tile.y, 1.0) < 0.5 ? _Color1.rgb : _Color2.rgb;   // simple, or every other row in the third colour
    vec3 third = _ThreeColorPattern > 0.5 ? _Color2.rgb : second;
    // Where the ground has the ornament's own colour, the ornament takes the first one.
    if (distance(wool, second) < 0.25) second = _Color0.rgb;
    if (distance(wool, third) < 0.25) third = _Color0.rgb;
    wool = mix(mix(wool, second, ornament.r), third, ornament.g);

    vec3 hair = mix(_Color1.rgb, _Hair.rgb, _Hair.a);
    float light = dot(fleece, vec3(0.3, 0.59, 0.11));                      // eyes and mouth need light paper that is not the wool's
    vec3 face = light < 0.45 ? vec3(0.937, 0.8, 0.62) : distance(fleece, vec3(0.98, 0.894, 0.765)) < 0.25 && fleece.b < 0.9 ? vec3(1.0, 0.976, 0.933) : vec3(0.98, 0.894, 0.765);
    if (_Shorn > 0.5) wool = face;
    float sum = mask.r + mask.g + mask.b + untinted;
    vec3 coat = sum > 0.01 ? (wool * mask.r + hair * mask.g + face * mask.b + untinted) / sum : vec3(1.0);
    return vec4(paper.rgb * coat, paper.a) * vColor;
}
