// What the screen showed at the same place.
vec4 Effect() { return texelFetch(uPage, ivec3(gl_FragCoord.xy, 0), 0); }
