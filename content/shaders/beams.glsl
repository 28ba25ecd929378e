// Light beams that swing with the music. LightBeams gives each vertex the place and angle of its beam.
#include "common.glsl"
#include "stage.glsl"
#pragma queue 1020
#pragma blend Additive
#pragma depth test
#pragma keep objects

uniform sampler2D _MainTex;

varying vec3 tint;
varying vec2 uv;

#ifdef VERTEX
void main() {
    // uv1: where the lamp stands, its angle, and when it swings.
    float angle = uv1.z + 0.16 * sin(_Beat.y * 0.3927 + uv1.w) * (0.6 + 0.8 * _Beat.z);
    vec2 turned = vec2(position.x * cos(angle) + position.y * sin(angle), position.y * cos(angle) - position.x * sin(angle));
    float pulse = 0.5 + 0.5 * sin(_Beat.y * 1.5708 + uv1.w * 2);
    tint = mix(_SongColor.rgb, _StreakColor.rgb, color.r) * color.a * (0.16 + 0.1 * pulse + 0.32 * _Beat.z * pulse + 0.08 * _Beat.x);
    uv = uv0;
    gl_Position = behind(_ViewProjection * (_World * vec4(uv1.xy + turned, 0, 1)));
}
#else
void main() { result = vec4(dithered(texture(_MainTex, uv).rgb * tint), 0); }
#endif
