// The light on the stage of a play. StageLights sets these values.

uniform vec4 _SongColor = vec4(0.18, 0.83, 0.85, 1), _SongDarkColor = vec4(0.23, 0.17, 0.85, 1);
uniform vec4 _StreakColor = vec4(0.54, 0.36, 1, 1);
uniform vec4 _Beat;           // 1 on the beat and fading, beats since the start, how lively the stage is (0 to 1), the song's time

const vec3 Night = vec3(0.071, 0.043, 0.180), Dusk = vec3(0.231, 0.118, 0.427);

float luma(vec3 c) { return dot(c, vec3(0.3, 0.6, 0.1)); }

#ifdef VERTEX
// Moves a point to the greatest depth, so that everything else can hide it.
vec4 behind(vec4 place) { return place.xyww; }
#else
// Adds a little noise, since wide soft gradients would show steps.
vec3 dithered(vec3 c) { return c + (fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))) - 0.5) / 255; }
#endif
