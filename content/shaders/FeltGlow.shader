# A pool of light on the cloth. Balls and their shadows lie over it.
shader Felt Glow
queue 2440
use Marker
property color _Color 1 0.79 0.36 1
property float _Intensity 1
property float _Radius 0.22
property float _Hole 0.085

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
        float away = length(place), share = clamp((away - _Hole) / (_Radius - _Hole), 0.0, 1.0);
        float light = (1.0 - share) * (1.0 - share) * smoothstep(_Hole - 0.01, _Hole, away) * (0.5 + 0.2 * breath());
        result = vec4(_Color.rgb * light * _Intensity * _Color.a, 1.0);
    }
