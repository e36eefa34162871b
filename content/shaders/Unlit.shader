# Shows its texture as it is, tinted: effects, markers, pictures in the world.
shader Unlit
queue 3000
property color _Color 1 1 1 1 instanced
property color _TintColor 1 1 1 1 instanced
property float _Intensity 1 instanced
property texture _MainTex white
property vector _MainTex_ST 1 1 0 0
property int _Cull 0

pass Main cull _Cull write off blend alpha
varyings
    vec2 place;
    vec4 tint;
vertex
    void main() {
        place = uv * _MainTex_ST.xy + _MainTex_ST.zw;
        tint = color * _Color * _TintColor * vec4(vec3(1.0), _Intensity);
        gl_Position = toClip(toWorld(position));
    }
fragment
    void main() { result = texture(_MainTex, place) * tint; }
