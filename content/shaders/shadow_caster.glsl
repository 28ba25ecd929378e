// Draws the map that shadows are read from: how strong in red, and how far from the light in green, weighted like it, so that both can be blurred.
#include "common.glsl"
#pragma queue Geometry
#pragma blend Opaque
#pragma cull Back
#pragma depth write

#ifdef VERTEX
void main() {
    gl_Position = _ViewProjection * (_World * vec4(position, 1));
}
#else
void main() {
    float strength = 1;
    #ifdef _DISTANCE_FADE
    strength -= gl_FragCoord.z * 0.5;
    #endif
    result = vec4(strength, strength * gl_FragCoord.z, 0, 1);
}
#endif
