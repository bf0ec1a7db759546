// The pictures of a film in place of the sprite, as far as _Alpha says.
uniform float _Alpha = 1.0;
uniform sampler2D _BlendTex;

vec4 Effect() { return mix(Page(vUv), Other(vAt), _Alpha) * vColor; }
