# The room around the table. Its pictures hold the light that falls on it; fine noise keeps dark slopes free of steps.
shader Room
queue 2400
use Light
property texture _MainTex white
property color _Color 1 1 1 1
# It falls back when the table is seen from above
property float _GlobalDim2D 0
# What a polished floor shows of the scene, on strong devices
keyword _PLANAR_MIRROR
property texture _PlanarReflectionTexture black

pass Main
varyings
    vec2 place;
vertex
    void main() {
        place = uv;
        gl_Position = toClip(toWorld(position));
    }
fragment
    void main() {
        float noise = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))) - 0.5;
        vec3 c = textureLod(_MainTex, place, 0.0).rgb;
    #ifdef _PLANAR_MIRROR
        // Boards are polished along their grain, so that the picture is drawn out and pale.
        vec2 mirrored = gl_FragCoord.xy * _TargetSize.zw;
        vec3 seen = vec3(0.0);
        for (int i = 0; i < 4; ++i) seen += textureLod(_PlanarReflectionTexture, mirrored + vec2(0.0, float(i) - 1.5) * 0.006, 1.5).rgb;
        c += seen * (0.25 * 0.22);
    #endif
        c *= _Color.rgb * ((1.0 - _GlobalDim) * (1.0 - _GlobalDim2D));
        result = vec4(c + noise / 255.0, 1.0);
    }
