# Wool cloth: a fine weave that vanishes with distance, a slight sheen at flat angles, wear that breaks the even colour.
# It is darker under the cushions; vertex colours darken it further.
shader Cloth
use Light
use Baked
property light _Color 0.12 0.42 0.353 1
property texture _MainTex grey
property int _Cull 2

pass Main cull _Cull
varyings
    vec3 world;
    vec3 facing;
    vec3 shade;
vertex
    void main() {
        world = toWorld(position);
        facing = normalToWorld(normal);
        shade = color.rgb;
        gl_Position = toClip(world);
    #ifdef _UI_LIGHT_RIG
        world = position;  // on a canvas too, light falls on a table as in its room
    #endif
    }
fragment
    void main() {
        vec3 view = toCamera(world), n = normalize(facing);
        vec2 place = world.xz + n.xz * world.y;
        float weave = texture(_MainTex, place * 22.0).r;
        vec4 baked = bakedLight(world);
        float flat_ = 1.0 - clamp(dot(n, view), 0.0, 1.0), sheen = flat_ * flat_ * flat_;
        vec3 albedo = _Color.rgb * (0.55 + 0.9 * weave);
        albedo += (albedo * 0.6 + 0.012) * sheen;
        vec2 border = max(_ClothSize.xy - abs(world.xz), 0.0) * 26.0 + 0.9;
        vec2 open = 1.0 - 0.42 / (border * border);
        float covered = world.y > 0.0005 ? 1.0 : open.x * open.y;
        vec3 lamp = lampLight(world);
    #ifdef _UI_LIGHT_RIG
        lamp *= 1.3 * lampReach(world);
    #endif
        vec3 light = (lamp * (lampAngle(world, n) * (1.0 - baked.a)) + ambientLight(n) + baked.rgb) * shade * covered;
        result = vec4(toScreen(albedo * light), 1.0);
    }
