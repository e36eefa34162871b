# A laser beam on a strip: a white core in a coloured haze, along which brighter stretches run.
shader Laser
queue 3100
property color _Color 0.1 0.8 1 1
property float _Intensity 0 instanced
property vector _LineRendererScale 1 1 1 0 instanced
property vector _Rng 0 0 0 0 instanced
property float _Time 0
pass Main cull off write off blend add
varyings
    vec3 place;
vertex
    void main() {
        place = vec3(uv.x * 2.0 - 1.0, uv.y * _LineRendererScale.x + _Rng.x * 7.0, _Intensity);
        gl_Position = toClip(toWorld(position));
    }
fragment
    void main() {
        float near = 1.0 - abs(place.x), pulse = 0.8 + 0.2 * sin(place.y * 9.0 - _Time * 22.0);
        result = vec4(_Color.rgb * near * near * 1.4 + pow(near, 10.0), place.z * pulse);
    }
