# A trembling arc in a globe. Its strip begins at the globe's middle and is moved out to the orb's surface here.
shader PlasmaArc
queue 3100
property color _Color 1 1 1 1 instanced
property vector _LineDir 0 0 0 0 instanced
property vector _GlassRads 0 0 0 0 instanced
property float _AnimatedFadeOpacity 1 instanced
property float _Time 0
pass Main cull off write off blend add
varyings
    vec3 place;
    vec4 tint;
vertex
    void main() {
        place = vec3(uv.x * 2.0 - 1.0, uv.y, dot(_Color.rgb, vec3(5.0, 9.0, 13.0)));
        tint = vec4(_Color.rgb, _Color.a * _AnimatedFadeOpacity);
        gl_Position = toClip(toWorld(position) + _LineDir.xyz * _GlassRads.x);
    }
fragment
    void main() {
        float along = place.y, bow = 4.0 * along * (1.0 - along);
        float way = sin(along * 7.0 + _Time * 6.0 + place.z) * 0.3 + sin(along * 19.0 - _Time * 17.0) * 0.12;
        float near = max(1.0 - abs(place.x - way * bow) * 1.7, 0.0);
        result = vec4(tint.rgb * near + pow(near, 6.0), tint.a);
    }
