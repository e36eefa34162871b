# The room far behind everything, from dark floor to dark ceiling.
shader Sky
queue 2400
property color _Color 0.055 0.046 0.046 1
property color _GroundColor 0.02 0.018 0.02 1

pass Main cull off write off
varyings
    vec2 place;
vertex
    void main() {
        place = uv;
        gl_Position = vec4(position.xy, 0.99999, 1.0);
    }
fragment
    void main() { result = mix(_GroundColor, _Color, smoothstep(0.2, 1.0, place.y)); }
