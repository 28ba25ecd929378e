// A sky seen from inside: colours for the ground, the horizon and the zenith, and a bright area around the sun.
#include "common.glsl"
#pragma queue Background
#pragma blend Opaque
#pragma cull None
#pragma depth test

uniform vec4 _SkyColor = vec4(0.2, 0.4, 0.9, 1), _HorizonColor = vec4(0.8, 0.8, 0.9, 1), _GroundColor = vec4(0.2, 0.2, 0.2, 1);
uniform float _HorizonPow = 3;
uniform vec4 _LightDirection = vec4(-0.4, 0.8, -0.6, 0);
uniform vec4 _FogCol2;
uniform float _Scatter = 1;

varying vec3 way;

#ifdef VERTEX
void main() {
    vec4 world = _World * vec4(position, 1);
    way = world.xyz - _CameraPosition.xyz;
    gl_Position = _ViewProjection * world;
}
#else
void main() {
    vec3 towards = normalize(way);
    result = mix(towards.y > 0 ? _SkyColor : _GroundColor, _HorizonColor, pow(max(1 - abs(towards.y), 0), _HorizonPow));
    #ifdef USE_SUNPREDICT
    result.rgb += _FogCol2.rgb * pow(max(dot(towards, normalize(_LightDirection.xyz)), 0), _Scatter * 8);
    #endif
    result.a = 1;
}
#endif
