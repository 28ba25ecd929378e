// Light rays. Pass 0 keeps the bright parts of a picture, passes 1 to 4 stretch them away from the middle, and pass 5 adds them to the
// picture.
#include "picture.glsl"

uniform float _Pass = 0, _Threshold = 0.5, _Intensity = 0.01;
uniform vec4 _Color = vec4(1);

#ifndef VERTEX
void main() {
    if (_Pass == 0) {
        result = vec4(max(texture(_MainTex, uv).rgb - _Threshold, 0) * _Color.rgb, 1);
        return;
    }
    if (_Pass == 5) {
        result = vec4(texture(_MainTex, uv).rgb, 0);
        return;
    }
    const int steps = 8;
    vec3 light = vec3(0);
    for (int i = 0; i < steps; i++) light += texture(_MainTex, uv + (0.5 - uv) * _Intensity * i).rgb;
    result = vec4(light / steps, 1);
}
#endif
