// Draws letters from a texture that stores distances to their edges, so they stay sharp at any size.
#pragma queue Transparent
#pragma blend Alpha
#include "common.glsl"

uniform vec4 _Color = vec4(1);
uniform sampler2D _MainTex;

varying vec4 tint;
varying vec2 uv;
varying vec4 look;            // texels per em, extra thickness in ems, softness in ems, channel

#ifdef VERTEX
void main() {
    tint = premultiplied(color * _Color);
    uv = uv0;
    look = uv1;
    gl_Position = _ViewProjection * (_World * vec4(position, 1));
}
#else
const float Range = 1.0 / 6.0;   // how far the distance field reaches, in ems

void main() {
    vec2 right = dFdx(uv), up = dFdy(uv);
    float pixel = length(vec2(length(right), length(up))) * 0.7071 * float(textureSize(_MainTex, 0).x) / look.x;
    vec4 channel = vec4(equal(ivec4(look.w + 0.5), ivec4(0, 1, 2, 3)));
    // Takes four samples per pixel: with only one, small letters would lose their thin strokes.
    vec4 distances = vec4(
        dot(texture(_MainTex, uv + right * 0.125 + up * 0.375), channel),
        dot(texture(_MainTex, uv - right * 0.375 + up * 0.125), channel),
        dot(texture(_MainTex, uv - right * 0.125 - up * 0.375), channel),
        dot(texture(_MainTex, uv + right * 0.375 - up * 0.125), channel));
    float edge = pixel * 0.6 + look.z;
    // Limits the outline's width. Beyond the stored distances, it would fill the glyph's whole rectangle.
    float thicken = look.z > 0.0 ? look.y : min(look.y, Range - edge * 0.5);
    distances = (distances * 2.0 - 1.0) * Range + thicken;
    vec4 cover = clamp(distances / edge + 0.5, 0.0, 1.0);
    float alpha = dot(cover, vec4(0.25));
    result = tint * (look.z > 0.0 ? alpha * alpha : alpha);
}
#endif
