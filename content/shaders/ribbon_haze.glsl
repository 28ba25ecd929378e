// The light around a ribbon.
#include "common.glsl"
#include "bend.glsl"
#include "path.glsl"
#pragma blend Additive
#pragma cull Back

uniform vec4 _TintColor = vec4(1);

varying vec4 tint;

#ifdef VERTEX
void main() {
    PathPoint point = follow();
    vec3 world = (_World * vec4(point.place, 1)).xyz;
    tint = color * _TintColor;
    tint = vec4(evenlyBright(tint.rgb), tint.a * _InteractionAlpha * nearness(world));
    gl_Position = project(bend(world));
}
#else
void main() {
    result = premultiplied(vec4(tint.rgb, tint.a * tint.a));
}
#endif
