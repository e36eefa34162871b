# Any solid surface under the table's lamp: a coloured body under a coat that mirrors, from satin to clear.
shader Lit
use Light
keyword _REFLECTION_CUBE _SHADOW_TEXTURE
property color _Color 1 1 1 1 instanced
property texture _MainTex white
property vector _MainTex_ST 1 1 0 0
property float _Blur 0.25
property float _Coat 1
property light _EmissionColor 0 0 0
property cube _ReflectionCube black
property float _ReflectionIntensity 1
property texture _ShadowTex white
property vector _ShadowPlace 1 1 0 0
property int _Cull 2
property int _ZWrite 1

pass Main cull _Cull write _ZWrite
varyings
    vec3 world;
    vec3 facing;
    vec2 place;
    vec4 tint;
vertex
    void main() {
        world = toWorld(position);
        facing = normalToWorld(normal);
        place = uv * _MainTex_ST.xy + _MainTex_ST.zw;
        tint = vec4(toLinear(_Color.rgb), _Color.a) * color;
        gl_Position = toClip(world);
    }
fragment
    void main() {
        vec3 n = normalize(facing), view = toCamera(world), r = reflect(-view, n);
        vec4 body = texture(_MainTex, place);
        vec3 albedo = toLinear(body.rgb) * tint.rgb;
        vec3 lamp = lampLight(world);
    #ifdef _SHADOW_TEXTURE
        lamp *= texture(_ShadowTex, world.xz * _ShadowPlace.xy + _ShadowPlace.zw).r;
    #endif
        vec3 light = albedo * (lamp * lampAngle(world, n) + ambientLight(n)) + _EmissionColor.rgb;
        float specular = _GlobalSpecularSettings.x * _CameraState.x + _GlobalSpecularSettings.y;
        vec3 mirrored = lamp * (lampMirrored(world, r, _Blur) * 9.0 * specular * _PoolTableAttenValues.y);
    #ifdef _REFLECTION_CUBE
        mirrored += toLinear(textureLod(_ReflectionCube, r, _Blur * 8.0).rgb) * _ReflectionIntensity;
    #else
        mirrored += roomMirrored(r);
    #endif
        light += mirrored * (fresnel(dot(n, view)) * _Coat);
        result = vec4(toScreen(throughFog(light, world)), body.a * tint.a);
    }
