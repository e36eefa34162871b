# The same surface while it fades. The first pass only notes how near it is, so that nothing shows through itself.
shader Lit Transparent
queue 3250
use Light
use Surface
property float _AnimatedFadeOpacity 1

pass Depth cull _Cull blend multiply
varyings
    float unused;
vertex
    void main() {
        unused = 0.0;
        gl_Position = toClip(toWorld(position));
    }
fragment
    void main() { result = vec4(1.0); }

pass Main cull _Cull write off blend alpha
varyings
    vec3 world;
    vec3 facing;
    vec2 place;
    vec4 tint;
vertex
    void main() {
        world = toWorld(position);
        facing = normalToWorld(normal);
        place = uv * _MainTex_ST.xy + _MainTex_ST.zw;
        tint = vec4(toLinear(_Color.rgb), _Color.a) * color;
        gl_Position = toClip(world);
    }
fragment
    void main() {
        result = surface(world, normalize(facing), place, tint);
        result.a *= _AnimatedFadeOpacity;
    }
