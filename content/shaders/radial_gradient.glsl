// A gradient around a point.
#include "common.glsl"
#include "stage.glsl"
#include "radial.glsl"

#ifndef VERTEX
void main() {
    vec4 color = texture(_MainTex, vec2(length(fromCenter), 0.5)) * _Alpha;
    result = vec4(dithered(color.rgb), color.a);
}
#endif
