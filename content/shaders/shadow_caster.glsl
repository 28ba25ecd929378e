// Draws the shadow map: red is the shadow's strength, green the distance from the light multiplied by that strength, so that both can be
// blurred.
#include "common.glsl"
#include "from_light.glsl"
#pragma queue Geometry
#pragma blend Opaque
#pragma cull Back
#pragma depth write

varying vec3 place;

#ifdef VERTEX
void main() {
    place = (_World * vec4(position, 1)).xyz;
    gl_Position = _ViewProjection * vec4(place, 1);
}
#else
void main() {
    // The camera stands where the light does.
    float away = fromLight(place, _CameraPosition.xyz), strength = 1;
    #ifdef _DISTANCE_FADE
    strength -= away * 0.5;
    #endif
    result = vec4(strength, strength * away, 0, 1);
}
#endif
