// Like radial_gradient, but with colours that flow like oil on water.
#include "common.glsl"
#include "stage.glsl"
#include "radial.glsl"

#ifndef VERTEX
void main() {
    vec2 p = fromCenter;
    float time = _Beat.w * 0.35;
    p += 0.11 * vec2(sin(p.y * 7 + time), cos(p.x * 6 - time * 0.8));
    p += 0.06 * vec2(sin(p.y * 17 - time * 1.3), cos(p.x * 15 + time));
    float fold = sin(p.x * 9 + p.y * 5 + time * 0.7);
    vec4 color = texture(_MainTex, vec2(clamp(length(p) + 0.12 * fold, 0.0, 1.0), 0.5)) * _Alpha;
    color.rgb += _SongColor.rgb * 0.16 * smoothstep(0.75, 1.0, fold) * _Alpha;
    result = vec4(dithered(color.rgb), color.a);
}
#endif
