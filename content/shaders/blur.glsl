// One pass of a blur. Several in a row, each into a smaller or equal target, make it wide and smooth.
#include "common.glsl"
#pragma blend Opaque
#pragma depth off

uniform float _Radius = 1.5;   // in pixels of the source
uniform sampler2D _MainTex;

varying vec2 uv;

#ifdef VERTEX
void main() {
    uv = uv0;
    gl_Position = _ViewProjection * (_World * vec4(position, 1));
}
#else
void main() {
    vec2 reach = _Radius / vec2(textureSize(_MainTex, 0));
    vec2 near = reach * 0.5;
    result = texture(_MainTex, uv) * 0.2;
    result += (texture(_MainTex, uv + vec2(near.x, near.y)) + texture(_MainTex, uv + vec2(-near.x, near.y))
        + texture(_MainTex, uv + vec2(near.x, -near.y)) + texture(_MainTex, uv + vec2(-near.x, -near.y))) * 0.12;
    result += (texture(_MainTex, uv + vec2(reach.x, 0)) + texture(_MainTex, uv - vec2(reach.x, 0))
        + texture(_MainTex, uv + vec2(0, reach.y)) + texture(_MainTex, uv - vec2(0, reach.y))) * 0.08;
}
#endif
