// The soft silhouette of a figure's part, for the alpha of the screen; its tint says how dark.
vec4 Effect() { return vec4(0.0, 0.0, 0.0, Page(vUv).a * vColor.a); }
