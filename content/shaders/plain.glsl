// Texture times colour: sprites, the UI, particles, copies.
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
    vec2 right = dFdx(uv), up = dFdy(uv), texels = (abs(right) + abs(up)) * vec2(textureSize(_MainTex, 0));
    if (max(texels.x, texels.y) < 1.6) {
        result = texture(_MainTex, uv) * tint;
        return;
    }
    // Shared pages have no mipmaps: a picture that is drawn far smaller than it is would skip pixels, and get ragged edges.
    vec2 a = 0.25 * (right + up), b = 0.25 * (right - up);
    result = (texture(_MainTex, uv + a, -1) + texture(_MainTex, uv - a, -1) + texture(_MainTex, uv + b, -1) + texture(_MainTex, uv - b, -1))
        * 0.25 * tint;
}
#endif
