// Corrects the finished picture: a curve for each colour channel, and darker edges.
#include "picture.glsl"

uniform sampler2D _CurveTex, _VignetteTex;

#ifndef VERTEX
void main() {
    vec3 c = texture(_MainTex, uv).rgb * (255.0 / 256.0) + 0.5 / 256.0;
    c = vec3(texture(_CurveTex, vec2(c.r, 0.5)).r, texture(_CurveTex, vec2(0.5, c.g)).g, texture(_CurveTex, vec2(c.b, 0.5)).b);
    result = vec4(c * texture(_VignetteTex, uv).rgb, 1);
}
#endif
