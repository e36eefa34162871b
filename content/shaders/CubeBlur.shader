# Blurs one side of a picture of the surroundings. Directions are those of the sides +X -X +Y -Y +Z -Z.
shader Hidden/CubeBlur
property cube _MainTex black
property int _Face 0
property float _Level 0
property float _Spread 0

pass Main cull off write off test always
varyings
    vec2 place;
vertex
    void main() {
        place = uv * 2.0 - 1.0;
        gl_Position = vec4(position, 1.0);
    }
fragment
    void main() {
        float s = place.x, t = place.y;
        vec3 way = _Face == 0 ? vec3(1.0, -t, -s) : _Face == 1 ? vec3(-1.0, -t, s) : _Face == 2 ? vec3(s, 1.0, t)
                 : _Face == 3 ? vec3(s, -1.0, -t) : _Face == 4 ? vec3(s, -t, 1.0) : vec3(-s, -t, -1.0);
        way = normalize(way);
        vec3 side = normalize(cross(way, abs(way.y) > 0.9 ? vec3(1.0, 0.0, 0.0) : vec3(0.0, 1.0, 0.0)));
        vec3 up = cross(side, way), sum = textureLod(_MainTex, way, _Level).rgb;
        float all = 1.0;
        if (_Spread > 0.0)
            for (int i = 0; i < 24; ++i) {
                float turn = float(i) * 2.39996, far = sqrt((float(i) + 0.5) / 24.0);
                float weight = 1.0 - far * far * 0.8;
                sum += textureLod(_MainTex, way + (side * cos(turn) + up * sin(turn)) * (far * _Spread), _Level).rgb * weight;
                all += weight;
            }
        result = vec4(sum / all, 1.0);
    }
