// Light on the stage: white pictures in the song's colours, brighter and a little larger on the beat.
#include "common.glsl"
#include "stage.glsl"
#pragma queue 1010
#pragma blend Additive
#pragma depth test
#pragma keep objects

uniform sampler2D _MainTex;
uniform float _Breath = 0.03, _Streak = 0;   // growth on the beat; 0 in the song's colour, 1 in the streak's

varying vec4 tint;
varying vec2 uv;

#ifdef VERTEX
void main() {
    vec3 lit = mix(_SongColor.rgb, _StreakColor.rgb, _Streak);
    tint = premultiplied(vec4(color.rgb * lit, color.a * (0.7 + 0.2 * _Beat.x + 0.3 * _Beat.z)));
    uv = uv0;
    gl_Position = behind(_ViewProjection * (_World * vec4(position * (1 + _Breath * _Beat.x), 1)));
}
#else
void main() { result = vec4(dithered(texture(_MainTex, uv).rgb * tint.rgb), 0); }
#endif
