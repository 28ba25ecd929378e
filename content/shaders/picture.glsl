// For shaders that draw a whole picture into another one. Include this, and write the fragment shader.
#include "common.glsl"
#pragma blend Opaque
#pragma depth off

uniform sampler2D _MainTex;

varying vec2 uv;

#ifdef VERTEX
void main() {
    uv = uv0;
    gl_Position = _ViewProjection * (_World * vec4(position, 1));
}
#endif
