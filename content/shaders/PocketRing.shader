# Five arcs around a pocket, one for each step of a streak, and what marks a full one.
shader Pocket Ring
queue 2990
use Marker
property int _StreakCount 6
property int _CurrentStreakCount 0
property color _BaseColor 1 1 1 1
property color _HighlightColor 1 1 1 1
property float _EdgeWi 0.008
property float _Highlight 0
property vector _RingIntensities0 0 0 0 0
property float _RingIntensities1 0
property float _TriangleIntensity 0
property float _Radius 0.083

pass Main cull off write off blend premultiplied
varyings
    vec2 place;
    flat vec2 inwards;
vertex
    void main() {
        vec3 world = toWorld(position), middle = objectPosition();
        place = world.xz - middle.xz;
        inwards = normalize(-middle.xz + vec2(1e-5, 0.0));  // the first arc begins on the side of the table
        gl_Position = toClip(world);
    }
fragment
    const float turn = 6.2831853;

    void main() {
        float away = length(place) - _Radius;
        float angle = atan(dot(place, vec2(-inwards.y, inwards.x)), dot(place, -inwards)) / turn + 0.5;
        float steps = max(float(_StreakCount - 1), 1.0);
        float step_ = min(floor(angle * steps), steps - 1.0);
        float lit = step_ > 3.5 ? _RingIntensities1 : _RingIntensities0[int(step_)];
        // Metres to the gap between two arcs
        float gap = (0.5 - abs(fract(angle * steps) - 0.5)) / steps * turn * _Radius;
        float arc = clamp((gap - 0.004) / max(fwidth(away), 1e-5), 0.0, 1.0) * markLine(away, _EdgeWi);
        float full = markGlow(away, 0.02) * 0.7 * _Highlight * (0.8 + 0.2 * breath());
        float outer = markLine(away - 0.014, 0.004) * _TriangleIntensity;
        vec3 color = mix(_BaseColor.rgb, _HighlightColor.rgb, lit);
        float alpha = max(arc * mix(0.28, 1.0, lit), outer) * _BaseColor.a;
        result = vec4(color * max(alpha, full), alpha);
    }
