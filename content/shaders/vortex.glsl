// Plasma that whirls around the middle of a square 1000 units wide.
#include "common.glsl"
#include "stage.glsl"
#pragma queue 1034
#pragma blend Additive
#pragma depth off
#pragma keep objects

uniform vec4 _Tint = vec4(1);

varying vec2 fromCenter;

#ifdef VERTEX
void main() {
    fromCenter = position.xy / 500;
    gl_Position = _ViewProjection * (_World * vec4(position, 1));
}
#else
void main() {
    float away = length(fromCenter), angle = atan(fromCenter.y, fromCenter.x), time = _Beat.w;
    float bent = 1.3 * sin(angle * 2 - time * 0.9 + away * 5);
    float arms = 0.5 + 0.5 * sin(angle * 3 + away * 9 - time * 2.2 + bent);
    float fine = 0.5 + 0.5 * sin(angle * 7 + away * 21 - time * 3.1 - bent);
    float light = (arms * arms + 0.35 * arms * fine) * smoothstep(0.3, 0.44, away) * (1 - smoothstep(0.42, 1.0, away));
    result = vec4(dithered(mix(_Tint.rgb, _SongColor.rgb, fine * 0.5) * light * _Tint.a * (0.6 + 0.3 * _Beat.x)), 0);
}
#endif
