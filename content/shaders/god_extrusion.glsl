// Light rays from a point in the world, made from a picture that shows where light can pass.
#include "picture.glsl"
#pragma blend Additive

uniform vec4 _GodOrigin;
uniform mat4 _GodViewProjection;
uniform vec4 _Color = vec4(1);

#ifndef VERTEX
void main() {
    vec4 seen = _GodViewProjection * vec4(_GodOrigin.xyz, 1);
    // A light behind the camera has no rays.
    if (seen.w <= 0) { result = vec4(0); return; }
    vec2 origin = seen.xy / seen.w * 0.5 + 0.5;
    const int steps = 24;
    vec3 light = vec3(0);
    for (int i = 0; i < steps; i++) light += texture(_MainTex, mix(uv, origin, float(i) / steps)).rgb * (1 - float(i) / steps);
    result = vec4(light * _Color.rgb * (2.0 / steps), 0);
}
#endif
