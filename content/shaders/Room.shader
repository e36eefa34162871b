# The room around the table. Its pictures hold the light that falls on it; fine noise keeps dark slopes free of steps.
shader Room
queue 2400
use Light
property texture _MainTex white
property color _Color 1 1 1 1
# It falls back when the table is seen from above
property float _GlobalDim2D 0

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
        vec3 c = textureLod(_MainTex, place, 0.0).rgb * _Color.rgb * ((1.0 - _GlobalDim) * (1.0 - _GlobalDim2D));
        result = vec4(c + noise / 255.0, 1.0);
    }
