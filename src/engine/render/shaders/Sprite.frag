vec4 Effect() { return Page(vUv) * vColor; }
