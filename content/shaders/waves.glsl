// Facets of a quiet sea: each has one shade, and the light wanders over them.
#include "common.glsl"

uniform vec4 _Color = vec4(1);
uniform float _RGBScale = 0.1;

varying vec4 tint;

#ifdef VERTEX
void main() {
    vec2 middle = uv1.xy;     // the facet's middle, from 0 to 1
    float light = sin(_Time.z * 0.9 + middle.x * 9 + sin(middle.y * 7 + _Time.z * 0.5) * 2) + 0.6 * sin(middle.x * 41 + middle.y * 67);
    tint = premultiplied(vec4(color.rgb * _Color.rgb * (1 + _RGBScale * light), color.a * _Color.a));
    gl_Position = _ViewProjection * (_World * vec4(position, 1));
}
#else
void main() {
    result = tint;
}
#endif
