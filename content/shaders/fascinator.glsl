// The visualiser's ring of light: one colour above, another below.
#include "common.glsl"
#include "stage.glsl"
#pragma queue 1042
#pragma blend Additive
#pragma depth off
#pragma keep objects

uniform sampler2D _MainTex;
uniform vec4 _TopColor = vec4(1), _BottomColor = vec4(1);

varying vec3 lit;
varying vec2 uv;

#ifdef VERTEX
void main() {
    lit = (position.y > 0 ? _TopColor.rgb : _BottomColor.rgb) * color.a;
    uv = uv0;
    gl_Position = _ViewProjection * (_World * vec4(position, 1));
}
#else
void main() {
    float light = texture(_MainTex, uv).a;
    result = vec4(mix(lit, vec3(1), light * light * 0.35) * light, 0);
}
#endif
