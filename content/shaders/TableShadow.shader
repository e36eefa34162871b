# What a table takes from the floor below it. The picture coordinates count how far a place is from the darkest part.
shader Table Shadow
queue 2450
pass Main write off blend multiply offset -2
varyings
    vec2 beyond;
vertex
    void main() {
        beyond = uv;
        gl_Position = toClip(toWorld(position));
    }
fragment
    void main() { result = vec4(vec3(mix(0.3, 1.0, smoothstep(0.0, 1.0, length(beyond)))), 1.0); }
