// A box on the stage: lacquer and polished metal under a spotlight from above, with the stage's violet light from behind.
#include "common.glsl"
#include "debug.glsl"
#pragma queue Geometry
#pragma blend Opaque
#pragma cull Back
#pragma depth write

uniform vec4 _Color = vec4(1), _Color2 = vec4(1);
uniform float _Second = 0;        // 1 paints everything in the second colour
uniform sampler2D _MainTex;
uniform sampler2D _SupportTex;    // dark where the second colour is used
uniform float _Glossiness = 0.4, _Metallic = 0;
uniform vec4 _SSSColor = vec4(0);
uniform float _SSSAmount = 0;
uniform vec4 _LightDirection = vec4(-0.35, 0.85, -0.55, 0);
uniform vec4 _BackLight = vec4(0.52, 0.32, 0.95, 1);

varying vec3 facing, place;
varying vec2 uv;

#ifdef VERTEX
void main() {
    facing = mat3(_World) * normal;
    vec4 world = _World * vec4(position, 1);
    place = world.xyz;
    uv = uv0;
    gl_Position = _ViewProjection * world;
}
#else
void main() {
    vec3 toLight = normalize(_LightDirection.xyz), up = normalize(facing), toEye = normalize(_CameraPosition.xyz - place);
    float first = texture(_SupportTex, uv).r * (1 - _Second);
    vec3 paint = texture(_MainTex, uv).rgb * mix(_Color2.rgb, _Color.rgb, first);

    float light = dot(up, toLight) * 0.5 + 0.5;
    vec3 shadow = mix(vec3(0.34, 0.26, 0.56), vec3(0.5, 0.42, 0.72), up.y * 0.5 + 0.5);
    vec3 shone = mix(shadow, vec3(1.1, 1.07, 1.02), smoothstep(0.3, 0.98, light));
    vec3 seen = paint * shone;
    seen += paint * _SSSColor.rgb * _SSSAmount * (1 - light);
    // Darker near the floor, which less light reaches.
    seen *= mix(0.62, 1.0, smoothstep(-0.1, 1.1, place.y));

    // Shiny parts mirror a long lamp above the stage, and the dark hall below it.
    vec3 mirrored = reflect(-toEye, up);
    float lamp = smoothstep(0.45, 0.65, mirrored.y);
    vec3 metal = paint * (0.94 + 0.22 * mirrored.y + 0.4 * lamp) + 0.25 * lamp * lamp;
    seen = mix(seen + _Glossiness * 0.16 * lamp, metal, _Metallic);
    float shine = max(dot(up, normalize(toLight + toEye)), 0);
    float specular = _Glossiness * (0.35 * pow(shine, 40) + 0.7 * pow(shine, 320));
    seen += specular;
    float edge = pow(1 - clamp(dot(up, toEye), 0, 1), 3);
    seen += _BackLight.rgb * edge * 0.55 * (0.4 + 0.6 * max(up.y, 0));
    result = vec4(seen, 1);
    #ifdef _DEBUG
    result.rgb = debugged(seen, paint, up, shone, specular, _Metallic, _Glossiness, vec3(0));
    #endif
}
#endif
