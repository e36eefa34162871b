# A pool of light on the cloth. Balls and their shadows lie over it.
shader Felt Glow
queue 2440
use Marker
property color _Color 1 0.79 0.36 1
property float _Intensity 1
property float _Radius 0.2

pass Main cull off write off blend add offset -2
varyings
    vec2 place;
vertex
    void main() {
        vec3 world = toWorld(position);
        place = world.xz - objectPosition().xz;
        gl_Position = toClip(world);
    }
fragment
    void main() {
        float away = length(place) / _Radius;
        float light = smoothstep(1.0, 0.2, away) * (0.42 + 0.16 * breath()) + 0.25 * markLine((away - 0.92) * _Radius, 0.004);
        result = vec4(_Color.rgb * light * _Intensity * _Color.a, 1.0);
    }
