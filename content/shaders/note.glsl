// Notes: glazed tiles under a light from behind the crest, so that their far edges shine and their near sides show how thick they are.
#include "common.glsl"
#include "bend.glsl"
#pragma cull Back

uniform vec4 _SolidColor = vec4(1);
uniform float _SolidColorOverride = 0;   // 0 shows the surface, 1 the plain colour
uniform sampler2D _MainTex;
uniform vec4 _LightDirection = vec4(-0.25, 0.8, 0.55, 0);
uniform vec4 _ShadowColor = vec4(0.50, 0.36, 0.62, 1);

varying vec4 tint;
varying vec2 uv;
varying vec3 facing;

#ifdef VERTEX
void main() {
    vec3 world = (_World * vec4(position, 1)).xyz;
    tint = vec4(color.rgb, color.a * _SolidColor.a * nearness(world));
    uv = uv0;
    facing = mat3(_World) * normal;
    gl_Position = _ViewProjection * vec4(bend(world), 1);
}
#else
void main() {
    float light = dot(normalize(facing), normalize(_LightDirection.xyz));
    vec4 surface = texture(_MainTex, uv);
    surface.rgb *= tint.rgb * mix(_ShadowColor.rgb, vec3(1), smoothstep(-0.1, 0.75, light)) + 0.25 * smoothstep(0.9, 1.0, light);
    result = premultiplied(vec4(mix(surface.rgb * _SolidColor.rgb, _SolidColor.rgb, _SolidColorOverride), surface.a * tint.a));
}
#endif
