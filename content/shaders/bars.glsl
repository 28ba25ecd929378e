// A row of upright bars that fades out along its second half.
#include "common.glsl"
#include "levels.glsl"
#pragma queue 1035
#pragma blend Additive
#pragma depth off
#pragma keep objects

uniform sampler2D _MainTex;
// The height of a silent bar, the height of a loud bar, the height of both ends of a bar's picture together, and an exponent: with a larger
// one, only loud music raises the bars.
uniform vec4 _Heights;

varying vec4 tint;
varying vec2 uv;

#ifdef VERTEX
void main() {
    float height = mix(_Heights.x, _Heights.y, pow(max(level(uv1.x), 0), _Heights.w));
    // If a bar is too low for both ends of its picture, they shrink alike.
    float y = normal.y * (height / 2 - uv1.z * min(1, height / _Heights.z));
    tint = premultiplied(vec4(mix(_StartColor.rgb, _EndColor.rgb, uv1.y), color.a));
    uv = uv0;
    gl_Position = _ViewProjection * (_World * vec4(position.x, y, position.z, 1));
}
#else
void main() { result = texture(_MainTex, uv) * tint; }
#endif
