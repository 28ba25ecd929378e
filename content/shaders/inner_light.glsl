// The inside of a box, which glows: _Color at a height of 0, and _Color2 at a height of _Depth.
#include "common.glsl"
#pragma queue Geometry
#pragma keep objects
#pragma blend Opaque
#pragma cull Back
#pragma depth write

uniform vec4 _Color = vec4(1, 0.97, 0.85, 1), _Color2 = vec4(1, 0.62, 0.2, 1);
uniform float _Depth = 1;

varying float height;

#ifdef VERTEX
void main() {
    height = position.y;
    gl_Position = _ViewProjection * (_World * vec4(position, 1));
}
#else
void main() { result = vec4(mix(_Color.rgb, _Color2.rgb, smoothstep(0.0, 1.0, height / _Depth)), 1); }
#endif
