// Effects that a scene can switch on for all its lit objects: shadows, ambient and rim light, fog, and a colour table.

#ifdef SHADOWS_PROJECTED
#include "from_light.glsl"
uniform sampler2D _ShadowMap;
uniform vec4 _ProjectorPosition;
uniform mat4 _LightViewProj;
uniform float _ShadowIntensity;
uniform float _ShadowsProjected = 1;   // 0 in materials that receive no shadows

float shadowAt(vec3 place) {
    if (_ShadowsProjected <= 0) return 0.0;
    vec4 seen = _LightViewProj * vec4(place, 1);
    vec3 at = seen.xyz / seen.w * 0.5 + 0.5;
    if (any(lessThan(at, vec3(0))) || any(greaterThan(at, vec3(1)))) return 0.0;
    vec2 caster = texture(_ShadowMap, at.xy).rg;
    // Objects between the light and the caster aren't in its shadow, nor is the caster's own lit side.
    float behind = distance(place, _ProjectorPosition.xyz) - unitsFromLight(caster.g / max(caster.r, 0.01));
    float shadow = caster.r * _ShadowIntensity * smoothstep(0.35, 1.1, behind);
    #ifdef _BORDER_FILTER
    // Fades shadows towards the edge of the map, which would cut them off.
    vec2 toEdge = min(at.xy, 1 - at.xy);
    shadow *= smoothstep(0.0, 0.04, min(toEdge.x, toEdge.y));
    #endif
    return shadow;
}

uniform vec4 _ProjectedShadowColor;   // its alpha: how far it replaces the material's own shadow colour

vec3 shadowTint(vec3 usual, float shadow) { return mix(usual, _ProjectedShadowColor.rgb, _ProjectedShadowColor.a * shadow); }
#else
float shadowAt(vec3 place) { return 0.0; }
vec3 shadowTint(vec3 usual, float shadow) { return usual; }
#endif

// The colour of the side that is turned away from the light: the scene's gradient if it has one, otherwise the material's own.
#ifdef AMBIENT_GRADIENT
uniform vec4 _AmbientSky, _AmbientHorizon, _AmbientGround;

vec3 ambience(vec3 normal, vec3 usual) {
    return mix(_AmbientHorizon.rgb, normal.y > 0 ? _AmbientSky.rgb : _AmbientGround.rgb, abs(normal.y));
}
#else
vec3 ambience(vec3 normal, vec3 usual) { return usual; }
#endif

#ifdef RIM_LIGHT
uniform vec4 _RimDirection, _RimColor;

vec3 rimLight(vec3 normal) { return _RimColor.rgb * max(dot(normal, _RimDirection.xyz), 0); }
#else
vec3 rimLight(vec3 normal) { return vec3(0); }
#endif

#ifdef FOG
uniform vec4 _FogColor1, _FogColor2;
uniform float _FogDensity, _ScatterDist, _FogHeight, _HeightDensity, _FogStart, _FogEnd;
uniform float _FogType;   // 1 is linear, 2 exponential, 3 exponential squared, and thicker near the ground

float clearness(vec3 way, float height) {
    if (_FogType < 1.5) return clamp((_FogEnd - length(way)) / max(_FogEnd - _FogStart, 0.001), 0, 1);
    float thickness = length(way) * _FogDensity * exp(-max(height - _FogHeight, 0) * _HeightDensity);
    return exp(-(_FogType < 2.5 ? thickness : thickness * thickness));
}

vec3 fogged(vec3 color, vec3 place, vec3 toLight) {
    vec3 way = place - _CameraPosition.xyz;
    float towardsLight = pow(max(dot(normalize(way), toLight), 0), _ScatterDist);
    return mix(mix(_FogColor1.rgb, _FogColor2.rgb, towardsLight), color, clearness(way, place.y));
}
#else
vec3 fogged(vec3 color, vec3 place, vec3 toLight) { return color; }
#endif

#ifdef POST_PROCESSING
uniform sampler2D _CCRampTex;
uniform float _CCScale;
uniform float _CCOffset;

vec3 corrected(vec3 color) {
    float steps = textureSize(_CCRampTex, 0).y;
    vec3 at = clamp(color, 0, 1) * _CCScale + _CCOffset;
    vec2 inSquare = vec2(at.r / steps, at.g);
    float blue = at.b * steps - 0.5;
    float square = floor(blue);
    return mix(texture(_CCRampTex, inSquare + vec2(square / steps, 0)).rgb,
        texture(_CCRampTex, inSquare + vec2(min(square + 1, steps - 1) / steps, 0)).rgb, blue - square);
}
#else
vec3 corrected(vec3 color) { return color; }
#endif
