// Bars along both edges of the track. The inner ones have a single colour; the outer ones blend from _StartColor to _EndColor.
#include "common.glsl"
#include "bend.glsl"
#include "levels.glsl"
#pragma queue 3020
#pragma blend Additive

uniform sampler2D _MainTex;
uniform vec4 _LocalFadeData;

varying vec4 tint;
varying vec2 uv;

#ifdef VERTEX
void main() {
    vec3 world = (_World * vec4(position + normal * level(uv1.x), 1)).xyz;
    vec4 shade = uv1.z > 0.5 ? mix(_StartColor, _EndColor, uv1.y) : color;
    tint = premultiplied(shade) * nearness(world) * (1 - clamp(along(world, _LocalFadeData), 0, 1));
    uv = uv0;
    gl_Position = _ViewProjection * vec4(bend(world), 1);
}
#else
void main() { result = texture(_MainTex, uv) * tint; }
#endif
