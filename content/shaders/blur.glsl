// One pass of a blur. Several passes in a row, each into a smaller or equal target, make it wide and smooth.
#include "picture.glsl"

uniform float _Radius = 1.5;   // in pixels of the source

#ifndef VERTEX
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
