// A row of upright bars that fades out along its second half.
#include "common.glsl"
#include "levels.glsl"
#pragma queue 1035
#pragma blend Additive
#pragma depth off
#pragma keep objects

uniform sampler2D _MainTex;

varying vec4 tint;
varying vec2 uv;

#ifdef VERTEX
void main() {
    float loud = level(uv1.x);
    tint = premultiplied(vec4(mix(_StartColor.rgb, _EndColor.rgb, uv1.y), color.a));
    uv = uv0;
    gl_Position = _ViewProjection * (_World * vec4(position + normal * loud * loud, 1));
}
#else
void main() { result = texture(_MainTex, uv) * tint; }
#endif
