// Marks the stencil where a mask's picture is, and draws nothing.
#include "common.glsl"

uniform vec4 _MainTex_ST = vec4(1, 1, 0, 0);
uniform sampler2D _MainTex;

varying vec2 uv;

#ifdef VERTEX
void main() {
    uv = uv0 * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = _ViewProjection * (_World * vec4(position, 1));
}
#else
void main() {
    if (texture(_MainTex, uv).a < 0.5) discard;
    result = vec4(0);
}
#endif
