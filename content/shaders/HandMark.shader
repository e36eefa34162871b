# A ring on the cloth around a ball, with arrows outside when it may be moved.
shader HandMark
queue 2949
property color _Color 1 1 1 1 instanced
property float _Radius 0.06
property float _Width 0.002
property float _Arrows 0
property texture _MainTex white

pass Main cull off write off blend alpha offset -2
varyings
    vec2 place;
    vec4 tint;
vertex
    void main() {
        place = position.xy;
        tint = color * _Color;
        gl_Position = toClip(toWorld(position));
    }
fragment
    void main() {
        float radius = length(place), pixel = max(fwidth(radius), 1e-5);
        float ring = clamp((max(_Width, pixel * 0.6) - abs(radius - _Radius)) / pixel + 0.5, 0.0, 1.0);
        vec2 side = abs(place);
        vec2 arrow = vec2(max(side.x, side.y) - _Radius - 0.008, min(side.x, side.y));
        float head = clamp((0.014 - arrow.x - arrow.y * 1.1) / pixel, 0.0, 1.0) * clamp(arrow.x / pixel, 0.0, 1.0) * _Arrows;
        float glow = exp(-pow((radius - _Radius) * 90.0, 2.0)) * 0.25;
        result = vec4(tint.rgb, max(max(ring, head), glow) * tint.a);
    }
