// Fills the depth buffer where the lanes will hide the stage. It is drawn before the stage, which then needn't be painted there.
#include "common.glsl"
#include "bend.glsl"
#pragma queue 900
#pragma blend Opaque
#pragma cull Back
#pragma depth write

uniform vec4 _Color = vec4(1);

varying float cover;

#ifdef VERTEX
void main() {
    vec3 world = (_World * vec4(position, 1)).xyz;
    cover = color.a * _Color.a * nearness(world);
    gl_Position = _ViewProjection * vec4(bend(world), 1);
    gl_Position.z = gl_Position.w * 0.99999;
}
#else
void main() {
    // The stage is seen where the lanes fade. The limit is below 1, since interpolating between two vertices at 1 may give a little less.
    if (cover < 0.998) discard;
    result = vec4(0, 0, 0, 1);
}
#endif
