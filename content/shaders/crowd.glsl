// Draws rows of people against the light, who jump to the beat. Those at the back are in haze, and those in front are dark. See Crowd.
#include "common.glsl"
#include "stage.glsl"
#pragma queue 1030
#pragma depth test
#pragma keep objects

uniform sampler2D _MainTex;

varying vec2 uv;
varying float depth;          // 0 at the back, 1 in front

#ifdef VERTEX
void main() {
    // uv1: the person's row, when this part of the row jumps, and how high.
    depth = uv1.x;
    uv = uv0;
    float jump = abs(sin(3.14159 * (_Beat.y * 0.5 + uv1.y)));
    gl_Position = behind(_ViewProjection * (_World * vec4(position + vec3(0, uv1.z * jump * (0.45 + 0.55 * _Beat.z), 0), 1)));
}
#else
void main() {
    float body = texture(_MainTex, uv).a, above = texture(_MainTex, uv + vec2(0, 0.016)).a;
    // Lit haze hangs between the rows, so that the heads of the next one stand out against it.
    vec3 haze = (Dusk * 0.9 + _SongColor.rgb * (0.2 + 0.12 * _Beat.z)) * (1 - 0.65 * depth);
    vec3 color = mix(haze, Night * (0.9 - 0.5 * depth), smoothstep(0.05, 0.6, uv.y));
    color += _SongColor.rgb * max(body - above, 0) * (0.4 + 0.2 * _Beat.x) * (1 - 0.5 * depth);
    result = vec4(dithered(color) * body, body);
}
#endif
