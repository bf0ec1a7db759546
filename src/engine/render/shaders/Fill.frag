// Neither a fill nor what lies in the shade takes a look at a picture. A colour that nothing is done to would go another
// way through some drivers, and come out a little darker where nothing else is drawn.
vec4 Effect() { return min(vColor, vec4(1.0)); }
