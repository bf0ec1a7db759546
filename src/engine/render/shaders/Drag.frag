// Lays a colour over whatever is dragged, as far as its alpha says.
uniform vec4 _DragColor;

vec4 Effect() {
    vec4 paper = Page(vUv) * vColor;
    return vec4(mix(paper.rgb, _DragColor.rgb * paper.a, _DragColor.a), paper.a);
}
