# Bakes light and shade into the pictures of a table. Colour is light that is added to the lamp's, alpha the share of the
# lamp that is kept away. The passes stand in the order in which the game counts them.
shader Hidden/PlanarDynamic
keyword _PLANAR_DIR_TOP _PLANAR_DIR_FRONT _PLANAR_DIR_SIDE _PLANAR_MIRROR_X _PLANAR_MIRROR_Z
property texture _MainTex clear
property texture _ItemTex clear
property color _ItemColor 0 0 0 1
property vector _ItemPosition 0 0 0 0
property vector _ItemScale 1 1 0 0
property float _ItemRotation 0
property float _ItemIntensity 1
property vector[20] _Dynamic_LightPos 0 0 0 0
property vector[20] _Dynamic_LightColor 0 0 0 1
property float[20] _Dynamic_LightIntensity 0
property float[20] _Dynamic_LightRange 0

code
    #ifdef VERTEX
    void cover() { gl_Position = vec4(position, 1.0); }
    #else
    // What an element has at a place of the picture; clear beside it.
    vec4 itemAt(vec2 place) {
    #ifdef _PLANAR_DIR_TOP
        vec2 p = place - 0.5, middle = _ItemPosition.xy;
        float turn = _ItemRotation;
    #else
        vec2 p = vec2(1.0 - place.x, place.y), middle = _ItemPosition.xy;
        float turn = -_ItemRotation;
    #endif
    #ifdef _PLANAR_MIRROR_X
        p.x = abs(p.x);
        middle.x = abs(middle.x);
    #endif
    #ifdef _PLANAR_MIRROR_Z
        p.y = abs(p.y);
        middle.y = abs(middle.y);
    #endif
        vec2 way = p - middle;
        vec2 turned = vec2(way.x * cos(turn) - way.y * sin(turn), way.x * sin(turn) + way.y * cos(turn));
        vec2 own = turned / max(_ItemScale.xy, 1e-5) + 0.5;
        vec2 inside = step(vec2(0.0), own) * step(own, vec2(1.0));
        return texture(_ItemTex, clamp(own, 0.002, 0.998)) * (inside.x * inside.y);
    }
    float shadeWith(float shade, float more) { return 1.0 - (1.0 - shade) * (1.0 - clamp(more, 0.0, 1.0)); }
    #endif

pass StaticInit cull off write off test always
varyings
    vec2 place;
vertex
    void main() { place = uv; cover(); }
fragment
    void main() { result = vec4(0.0); }

pass AddStaticShadow cull off write off test always
varyings
    vec2 place;
vertex
    void main() { place = uv; cover(); }
fragment
    void main() {
        vec4 before = texture(_MainTex, place);
        result = vec4(before.rgb, shadeWith(before.a, itemAt(place).a * _ItemIntensity));
    }

pass StaticLights cull off write off test always
varyings
    vec2 place;
vertex
    void main() { place = uv; cover(); }
fragment
    void main() {
        vec4 light = itemAt(place);
        result = texture(_MainTex, place) + vec4(light.rgb * _ItemColor.rgb * (light.a * _ItemIntensity), 0.0);
    }

pass StaticSmooth cull off write off test always
varyings
    vec2 place;
vertex
    void main() { place = uv; cover(); }
fragment
    void main() {
        vec2 step_ = _TargetSize.zw * 0.5;
        result = 0.25 * (texture(_MainTex, place + step_) + texture(_MainTex, place - step_) +
                         texture(_MainTex, place + vec2(step_.x, -step_.y)) +
                         texture(_MainTex, place + vec2(-step_.x, step_.y)));
    }

pass DynamicLights cull off write off test always
varyings
    vec2 place;
vertex
    void main() { place = uv; cover(); }
fragment
    void main() {
        vec3 light = vec3(0.0);
        for (int i = 0; i < 20; ++i) {
            float near = clamp(1.0 - distance(place, _Dynamic_LightPos[i].xz) * 3.5 / max(_Dynamic_LightRange[i], 0.01), 0.0, 1.0);
            light += _Dynamic_LightColor[i].rgb * (_Dynamic_LightIntensity[i] * near * near);
        }
        result = texture(_MainTex, place) + vec4(light, 0.0);
    }

pass AddStaticShadowCutout cull off write off test always
varyings
    vec2 place;
vertex
    void main() { place = uv; cover(); }
fragment
    void main() {
        vec4 before = texture(_MainTex, place);
        result = vec4(before.rgb, before.a * (1.0 - clamp(itemAt(place).a * _ItemIntensity, 0.0, 1.0)));
    }

pass StaticLightReset cull off write off test always
varyings
    vec2 place;
vertex
    void main() { place = uv; cover(); }
fragment
    void main() { result = vec4(vec3(0.0), texture(_MainTex, place).a); }

pass StaticShadowReset cull off write off test always
varyings
    vec2 place;
vertex
    void main() { place = uv; cover(); }
fragment
    void main() { result = vec4(texture(_MainTex, place).rgb, 0.0); }
