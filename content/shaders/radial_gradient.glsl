// A gradient around a point, from a texture that holds its colours from the centre outwards.
#include "common.glsl"
#include "stage.glsl"
#pragma queue 1000
#pragma depth off
#pragma keep objects

uniform sampler2D _MainTex;
uniform vec4 _Center;         // in the mesh's units, and one over the radius
uniform float _Alpha = 1;

varying vec2 fromCenter;

#ifdef VERTEX
void main() {
    fromCenter = (position.xy - _Center.xy) * _Center.z;
    gl_Position = _ViewProjection * (_World * vec4(position, 1));
}
#else
void main() {
    vec4 color = texture(_MainTex, vec2(length(fromCenter), 0.5)) * _Alpha;
    result = vec4(dithered(color.rgb), color.a);
}
#endif
