// Tints the paper, and lets it fade with the colour.
uniform vec4 _RarityColor = vec4(1.0);

vec4 Effect() {
    vec4 paper = Page(vUv) * vColor;
    return vec4(paper.rgb * _RarityColor.rgb, paper.a) * _RarityColor.a;
}
