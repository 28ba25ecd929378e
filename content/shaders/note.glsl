// Notes that lie on one lane.
#include "common.glsl"
#include "bend.glsl"
#define VISIBLE _SolidColor.a
#include "glaze.glsl"
#pragma cull Back

#ifdef VERTEX
void main() {
    vec3 world = (_World * vec4(position, 1)).xyz;
    glaze(normalize(mat3(_World) * normal));
    tint = vec4(color.rgb, color.a * mix(VISIBLE, 1, _Shatter) * nearness(world));
    uv = uv0;
    gl_Position = _ViewProjection * vec4(bend(world), 1);
}
#endif
