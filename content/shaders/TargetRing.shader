# Rings of a target on the cloth. Balls and their shadows lie over them.
shader Target Ring
queue 2440
use Marker
property int _RingCount 0
property float[6] _Radius 0
property vector[6] _BaseColor 0 0 0 0
property float[6] _MajorGlow 0
property float[6] _MinorGlow 0
property float _DimNonGlowing 0
property float _Intensity 1
property float _FadeIn 0
property float _FadeInDir 1
property int _Level 0

pass Main cull off write off blend alpha offset -2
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
        float away = length(place), pixel = max(fwidth(away), 1e-5), outer = 0.0, inner = -1.0;
        vec4 sum = vec4(0.0);
        // Several rings are told apart by their colours, one by its outline
        float paint = _RingCount > 1 ? 0.88 : 0.16;
        for (int i = 0; i < 6; ++i) {
            if (i >= _RingCount) break;
            outer += _Radius[i];
            // The middle comes first, and goes last
            float turn = clamp(_FadeIn * float(_RingCount + 1) - float(i), 0.0, 1.0);
            float edge = outer * mix(0.85, 1.0, turn) - 0.004;
            float glow = max(_MajorGlow[i], _MinorGlow[i] * 0.6);
            float field = clamp((away - inner) / pixel + 0.5, 0.0, 1.0) * clamp((edge - away) / pixel + 0.5, 0.0, 1.0);
            float shade = field * min(paint + 0.34 * glow - 0.5 * _DimNonGlowing, 1.0);
            float line = markLine(away - edge, 0.006 + 0.003 * glow) * 0.95;
            float halo = markGlow(away - edge, 0.012) * glow * 0.5;
            // The fields lie side by side, the lines and their light over them
            vec3 color = _BaseColor[i].rgb;
            float strength = turn * _BaseColor[i].a;
            sum += vec4(color, 1.0) * shade * strength * (1.0 - sum.a);
            float over = max(line, halo) * strength;
            sum = mix(sum, vec4(mix(color, vec3(1.0), _RingCount > 1 ? 0.6 : 0.0), 1.0), over);
            inner = edge;
        }
        result = vec4(sum.rgb / max(sum.a, 1e-4), sum.a * _Intensity);
    }
