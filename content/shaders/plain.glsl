// Multiplies a texture by a colour: for sprites, the UI, particles and copies.
#include "common.glsl"

uniform vec4 _Color = vec4(1);
uniform vec4 _MainTex_ST = vec4(1, 1, 0, 0);
uniform sampler2D _MainTex;

varying vec4 tint;
varying vec2 uv;

#ifdef VERTEX
void main() {
    tint = premultiplied(color * _Color);
    uv = uv0 * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = _ViewProjection * (_World * vec4(position, 1));
}
#else
void main() {
    result = texture(_MainTex, uv) * tint;
}
#endif
