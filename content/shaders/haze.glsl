// Light that lies on the track: its colour comes from the streak, its shape from the vertices.
#include "common.glsl"
#include "bend.glsl"
#pragma blend Additive
#pragma cull Back

uniform vec4 _TintColor = vec4(1);
uniform vec4 _SolidColor = vec4(1);

varying vec4 tint;

#ifdef VERTEX
void main() {
    vec3 world = (_World * vec4(position, 1)).xyz;
    tint = color * _SolidColor * _TintColor;
    tint = vec4(evenlyBright(tint.rgb), tint.a * nearness(world));
    gl_Position = _ViewProjection * vec4(bend(world), 1);
}
#else
void main() {
    // The opacity is squared, so that the edges fade like real light.
    result = premultiplied(vec4(tint.rgb, tint.a * tint.a));
}
#endif
