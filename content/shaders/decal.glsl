// A sign painted on an object of the scene, in a colour of its own.
#include "common.glsl"
#pragma depth test

uniform sampler2D _albedo;
uniform vec4 _albedo_ST = vec4(1, 1, 0, 0), _tintcolour = vec4(1);

varying vec2 uv;

#ifdef VERTEX
void main() {
    uv = uv0 * _albedo_ST.xy + _albedo_ST.zw;
    gl_Position = _ViewProjection * (_World * vec4(position, 1));
}
#else
void main() { result = texture(_albedo, uv) * premultiplied(_tintcolour); }
#endif
