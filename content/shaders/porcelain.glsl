// Glazed objects under one light from above. Objects that turn, like the prize wheel, turn under a reflection that stays in place.
#include "common.glsl"
#include "debug.glsl"
#pragma queue Geometry
#pragma blend Opaque
#pragma cull Back
#pragma depth write

uniform vec4 _Color = vec4(1);
uniform vec4 _LightDirection = vec4(0.3, 0.8, -0.3, 0);
uniform vec4 _ShadowColor = vec4(0.42, 0.33, 0.62, 1);
uniform float _Gloss = 0.3;

varying vec4 tint;
varying vec3 facing, place;

#ifdef VERTEX
void main() {
    tint = color * _Color;
    facing = mat3(_World) * normal;
    vec4 world = _World * vec4(position, 1);
    place = world.xyz;
    gl_Position = _ViewProjection * world;
}
#else
void main() {
    vec3 toLight = normalize(_LightDirection.xyz), up = normalize(facing), toEye = normalize(_CameraPosition.xyz - place);
    float light = dot(up, toLight) * 0.5 + 0.5;
    float shine = max(dot(up, normalize(toLight + toEye)), 0);
    vec3 shone = mix(_ShadowColor.rgb, vec3(1.04), smoothstep(0.2, 0.95, light));
    float specular = _Gloss * (0.5 * pow(shine, 60) + pow(shine, 600));
    result = vec4(tint.rgb * shone + specular, 1);
    #ifdef _DEBUG
    result.rgb = debugged(result.rgb, tint.rgb, up, shone, specular, 0.0, _Gloss, vec3(0));
    #endif
}
#endif
