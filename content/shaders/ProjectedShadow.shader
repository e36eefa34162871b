# For projectors: darkens what it falls on by a texture, white where nothing changes.
shader Projected Shadow
queue 2440
property matrix _Projection
property texture _ShadowTex white
property float _Intensity 1

pass Main cull off write off blend multiply offset -1
varyings
    vec3 slide;
vertex
    void main() {
        vec3 world = toWorld(position);
        slide = (_Projection * vec4(world, 1.0)).xyz;
        gl_Position = toClip(world);
    }
fragment
    void main() {
        vec3 inside = step(vec3(0.0), slide) * step(slide, vec3(1.0));
        float share = inside.x * inside.y * inside.z * _Intensity;
        result = vec4(mix(vec3(1.0), texture(_ShadowTex, slide.xy).rgb, share), 1.0);
    }
