// Included by shaders that draw colours around a point. A texture has these colours, from the centre outwards.
#pragma queue 1000
#pragma depth test
#pragma keep objects

uniform sampler2D _MainTex;
uniform vec4 _Center;         // x and y in the mesh's units, then 1 / radius
uniform float _Alpha = 1;

varying vec2 fromCenter;

#ifdef VERTEX
void main() {
    fromCenter = (position.xy - _Center.xy) * _Center.z;
    gl_Position = behind(_ViewProjection * (_World * vec4(position, 1)));
}
#endif
