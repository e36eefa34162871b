# A curtain of light that stands on the edge of a ring and fades upwards.
shader Marker Light
queue 2995
use Marker
property color _RingColor 1 1 1 1
property float _Intensity 0
property float _Random 0

pass Main cull off write off blend add
varyings
    vec2 place;
    float facing;
vertex
    void main() {
        place = uv;
        vec3 world = toWorld(position);
        // Towards its outline the curtain would show twice as bright, as glass does
        facing = dot(normalize((world - objectPosition()).xz), normalize(toCamera(world).xz));
        gl_Position = toClip(world);
    }
fragment
    void main() {
        float rise = (1.0 - place.y) * (1.0 - place.y);
        float shimmer = 0.85 + 0.15 * sin(place.x * 37.7 + _SlowTime * 0.7 + _Random * 6.28);
        result = vec4(_RingColor.rgb * rise * rise * shimmer * smoothstep(0.0, 0.8, abs(facing)) * _Intensity * 0.5, 1.0);
    }
