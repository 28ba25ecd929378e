// For everything that lies on the track: multiplies a texture by a colour, and bends and fades it like the track. Faces that are turned
// away beyond the crest aren't drawn.
#include "common.glsl"
#include "bend.glsl"
#pragma cull Back

uniform vec4 _Color = vec4(1);
uniform vec4 _MainTex_ST = vec4(1, 1, 0, 0);
uniform sampler2D _MainTex;

varying vec4 tint;
varying vec2 uv;

#ifdef VERTEX
void main() {
    vec3 world = (_World * vec4(position, 1)).xyz;
    tint = premultiplied(color * _Color) * nearness(world);
    uv = uv0 * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = _ViewProjection * vec4(bend(world), 1);
}
#else
void main() {
    result = texture(_MainTex, uv) * tint;
}
#endif
