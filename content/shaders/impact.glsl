// Light effects that follow the music. Their colour is half their own, and half a gradient between two others.
#include "common.glsl"
#include "stage.glsl"
#pragma queue 1036
#pragma blend Additive
#pragma depth off
#pragma keep objects

uniform sampler2D _MainTex;
uniform vec4 _TopColor = vec4(1), _BottomColor = vec4(1);

varying vec3 tint;
varying vec2 uv;

#ifdef VERTEX
void main() {
    tint = mix(color.rgb, mix(_BottomColor.rgb, _TopColor.rgb, uv0.y), 0.5) * color.a;
    uv = uv0;
    gl_Position = _ViewProjection * (_World * vec4(position, 1));
}
#else
void main() {
    float light = texture(_MainTex, uv).a;
    result = vec4(dithered((tint + 0.3 * light * light * luma(tint)) * light), 0);
}
#endif
