# Flat pictures in the world.
shader Sprite
queue 3000
property color _Color 1 1 1 1 instanced
property texture _MainTex white

pass Main cull off write off blend alpha
varyings
    vec2 place;
    vec4 tint;
vertex
    void main() {
        place = uv;
        tint = color * _Color;
        gl_Position = toClip(toWorld(position));
    }
fragment
    void main() { result = texture(_MainTex, place) * tint; }
