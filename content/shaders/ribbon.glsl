// Notes that run from lane to lane.
#include "common.glsl"
#include "bend.glsl"
#include "path.glsl"
#define VISIBLE _InteractionAlpha
#include "glaze.glsl"
#pragma cull Back

#ifdef VERTEX
void main() {
    PathPoint point = follow();
    vec3 world = (_World * vec4(point.place, 1)).xyz;
    glaze(normalize(mat3(_World) * point.facing));
    // The part that has been held gets darker instead of transparent, since a ribbon overlaps itself in narrow bends.
    shade.z = point.ahead;
    tint = vec4(color.rgb, color.a * _SolidColor.a * mix(VISIBLE, 1, _Shatter) * nearness(world));
    uv = point.place.xz;
    gl_Position = project(bend(world));
}
#endif
