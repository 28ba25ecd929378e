// Solid objects, lit from above the camera's left shoulder like everything in the game.
#include "common.glsl"
#include "shading.glsl"
#include "debug.glsl"
#pragma queue Geometry
#pragma blend Opaque
#pragma cull Back
#pragma depth write

uniform vec4 _Color = vec4(1);
uniform vec4 _MainTex_ST = vec4(1, 1, 0, 0);
uniform sampler2D _MainTex;
uniform vec4 _LightDirection = vec4(-0.4, 0.8, -0.6, 0);
uniform vec4 _ShadowColor = vec4(0.42, 0.33, 0.62, 1);

varying vec4 tint;
varying vec2 uv;
varying vec3 facing, place;

#ifdef VERTEX
void main() {
    tint = color * _Color;
    uv = uv0 * _MainTex_ST.xy + _MainTex_ST.zw;
    facing = mat3(_World) * normal;
    vec4 world = _World * vec4(position, 1);
    place = world.xyz;
    gl_Position = _ViewProjection * world;
}
#else
void main() {
    vec3 toLight = normalize(_LightDirection.xyz);
    vec3 normal = normalize(facing);
    float light = dot(normal, toLight) * 0.5 + 0.5;
    result = texture(_MainTex, uv) * tint;
    vec3 albedo = result.rgb;
    float shadow = shadowAt(place);
    vec3 shone = mix(ambience(normal, shadowTint(_ShadowColor.rgb, shadow)), vec3(1.05), light * light * (1 - shadow)) + rimLight(normal);
    result.rgb = corrected(fogged(albedo * shone, place, toLight));
    #ifdef _DEBUG
    result.rgb = debugged(result.rgb, albedo, normal, shone, 0.0, 0.0, 0.0, fogged(vec3(0), place, toLight));
    #endif
}
#endif
