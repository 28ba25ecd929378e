// The surface of notes: glazed, under a light from behind the crest, so that far edges shine and near sides show how thick they are.
// VISIBLE tells how much of the note is left while it fades.

uniform vec4 _SolidColor = vec4(1);
uniform float _SolidColorOverride = 0;   // 0 shows the surface, 1 the plain colour
uniform float _Shatter = 0;              // 1 breaks into splinters while it fades
uniform sampler2D _MainTex;
uniform vec4 _ShadowColor = vec4(0.46, 0.30, 0.58, 1);

varying vec4 tint;
varying vec2 uv;
varying vec3 shade;   // how far it faces the light, and the sky; seconds ahead of the part of a ribbon that has been held

#ifdef VERTEX
void glaze(vec3 facing) {
    vec3 up = -vec3(0, _TrackBendDirection.xy), away = vec3(0, -up.z, up.y);
    shade = vec3(dot(facing, normalize(up * 0.8 + away * 0.55 - vec3(0.3, 0, 0))), dot(facing, up), 1);
}
#else
float random(vec2 p) { return fract(sin(dot(p, vec2(12.9898, 78.233))) * 43758.5453); }

// Notes can shatter. Returns how long the splinter at this place stays, from 0 to 1.
float lifetime(vec2 at) {
    vec2 cell = floor(at * 16);
    float nearest = 9, life = 0;
    for (int i = 0; i < 9; i++) {
        vec2 other = cell + vec2(i % 3 - 1, i / 3 - 1);
        vec2 center = other + vec2(random(other), random(other + 7.1));
        float distance = dot(at * 16 - center, at * 16 - center);
        if (distance < nearest) { nearest = distance; life = random(other + 3.7); }
    }
    return life;
}

void main() {
    vec4 surface = texture(_MainTex, uv);
    surface.rgb *= tint.rgb * mix(_ShadowColor.rgb, vec3(1), smoothstep(-0.1, 0.7, shade.x));
    surface.rgb += 0.35 * smoothstep(0.93, 1.0, shade.x);
    // A note in a plain colour still has visible edges. Its middle, which otherwise has a coral sign, is a little warmer.
    vec3 plain = _SolidColor.rgb * mix(vec3(1, 0.78, 0.76), vec3(1), smoothstep(0.0, 0.8, shade.y)) * mix(vec3(1, 0.86, 0.62), vec3(1), smoothstep(0.4, 0.9, tint.b));
    float alpha = surface.a * tint.a, cover = 1;
    if (_Shatter > 0 && VISIBLE < 1) {
        float left = 0.4 + 0.65 * lifetime(uv) - (1 - VISIBLE);
        plain = mix(vec3(1, 0.76, 0.4), plain, smoothstep(0.0, 0.3, left));
        alpha *= smoothstep(0.0, 0.22, left);
        cover = VISIBLE;   // what was porcelain turns into light
    }
    vec3 seen = mix(surface.rgb * _SolidColor.rgb, plain, _SolidColorOverride);
    // Darkens the part of a ribbon that has been held, but not the dot around the finger.
    seen *= mix(vec3(0.55, 0.44, 0.72), vec3(1), smoothstep(-0.2, -0.05, shade.z));
    result = premultiplied(vec4(seen, alpha));
    result.a *= cover;
}
#endif
