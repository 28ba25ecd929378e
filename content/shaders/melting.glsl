// Fades out pictures before they reach the sides of the screen's layout. In a wider window, they would otherwise end there in a visible
// line, since only soft light continues beside the layout.
#include "common.glsl"

uniform vec4 _Color = vec4(1);
uniform sampler2D _MainTex;

varying vec4 tint;
varying vec2 uv;
varying float across;         // -1 at the left border, 1 at the right one

#ifdef VERTEX
void main() {
    tint = premultiplied(color * _Color);
    uv = uv0;
    gl_Position = _ViewProjection * (_World * vec4(position, 1));
    across = gl_Position.x / gl_Position.w;
}
#else
void main() {
    float gone = smoothstep(0.7, 0.96, abs(across)) * smoothstep(0.0, 0.05, _RoomBeside);
    result = texture(_MainTex, uv) * tint * (1 - gone);
}
#endif
