// Notes that run from lane to lane.
#include "common.glsl"
#include "bend.glsl"
#include "glaze.glsl"
#pragma cull Back

#ifdef VERTEX
#include "path.glsl"
void main() {
    PathPoint point = follow();
    vec3 world = (_World * vec4(point.place, 1)).xyz;
    glaze(normalize(mat3(_World) * point.facing));
    tint = vec4(color.rgb, color.a * _SolidColor.a * point.alpha * nearness(world));
    uv = uv0;
    gl_Position = project(bend(world));
}
#endif
