# Any solid surface under the table's lamp.
shader Lit
use Light
use Surface

pass Main cull _Cull write _ZWrite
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
    void main() { result = surface(world, normalize(facing), place, tint); }
