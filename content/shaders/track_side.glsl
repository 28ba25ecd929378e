// Beside the track: the glow of its edges, and the shadow in which the crowd stands.
#include "common.glsl"
#include "bend.glsl"
#include "stage.glsl"
#pragma queue 2890

varying float away;           // 0 at the track's edge, 1 where the glow ends
varying float near;

#ifdef VERTEX
void main() {
    vec3 world = (_World * vec4(position, 1)).xyz;
    away = uv0.x;
    near = nearness(world);
    gl_Position = _ViewProjection * vec4(bend(world), 1);
}
#else
void main() {
    float fall = 1 - away;
    vec3 edge = _StreakColor.rgb;
    float glow = fall * fall * fall * (0.55 + 0.2 * _Beat.x + 0.35 * _Beat.z);
    result = vec4(edge * glow, 0.75 * fall * fall) * near;
}
#endif
