// The lanes: dark glass that mirrors the lit sky towards the crest, with bright edges. A skin's picture lies under the light.
#include "common.glsl"
#include "bend.glsl"
#include "stage.glsl"
#pragma queue 2900
#pragma cull Back

uniform vec4 _Color = vec4(1);
uniform vec4 _MainTex_ST = vec4(1, 1, 0, 0);
uniform sampler2D _MainTex;
uniform float _Lanes = 3;
uniform float _Picture = 0;   // 1 with a skin

varying vec4 tint;
varying vec2 uv;              // across the track; along it, from the near end

#ifdef VERTEX
void main() {
    vec3 world = (_World * vec4(position, 1)).xyz;
    tint = color * _Color;
    tint.a *= nearness(world);
    uv = uv0;
    gl_Position = _ViewProjection * vec4(bend(world), 1);
}
#else
void main() {
    float across = uv.x * _Lanes, pixel = fwidth(across);
    float fromLine = abs(fract(across + 0.5) - 0.5), fromEdge = min(uv.x, 1 - uv.x) * _Lanes;
    float far = uv.y * uv.y;

    vec3 mirrored = Dusk * 1.1 + _SongColor.rgb * (0.16 + 0.14 * _Beat.z);
    vec3 surface = mix(Night * 1.05 + Dusk * 0.12, mirrored, far);
    surface *= 0.78 + 0.44 * smoothstep(0.0, 0.5, fromLine);
    // Dark glass would hide a skin's picture. So the picture shines through, but a little dimmed, since notes have to stay the brightest.
    vec3 picture = texture(_MainTex, uv * _MainTex_ST.xy + _MainTex_ST.zw).rgb;
    surface = mix(surface * picture, picture * 0.62 + surface * 0.35, _Picture);

    // A wave of light rolls towards the player with every bar.
    float wave = fract(uv.y + _Beat.y * 0.25);
    surface += _StreakColor.rgb * (0.05 + 0.09 * _Beat.z) * smoothstep(0.55, 0.9, wave) * (1 - smoothstep(0.9, 1.0, wave));

    float line = 1 - smoothstep(0.007, 0.007 + pixel * 1.5, fromLine);
    surface += mix(_StreakColor.rgb, vec3(1), 0.25) * line * (0.22 + 0.1 * _Beat.x);

    vec3 edge = _StreakColor.rgb;
    float rim = 1 - smoothstep(0.02, 0.02 + pixel * 1.5, fromEdge);
    surface += edge * exp(-fromEdge * 9) * (0.5 + 0.25 * _Beat.x + 0.35 * _Beat.z);
    surface = mix(surface, mix(edge, vec3(1), 0.55), rim);
    result = premultiplied(vec4(dithered(surface * tint.rgb), tint.a));
}
#endif
