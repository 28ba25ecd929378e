// A star of light on a glazed edge: it flashes, and is gone for a while.
#include "common.glsl"
#include "bend.glsl"
#pragma blend Additive
#pragma depth off
#pragma queue 3054
#pragma keep objects

uniform vec4 _Color = vec4(1);
uniform float _Phase = 0;     // differs from note to note, so that they don't flash together

varying vec4 tint;
varying vec2 place;           // from the star's middle

#ifdef VERTEX
void main() {
    float flash = pow(max(0, sin(_Time.x * 4 + _Phase)), 6);
    vec3 world = (_World * vec4(position * flash, 1)).xyz;
    tint = premultiplied(vec4(color.rgb * _Color.rgb, flash * nearness(world)));
    place = position.xy * 2;
    gl_Position = _ViewProjection * vec4(bend(world), 1);
}
#else
void main() {
    vec2 away = abs(place);
    float rays = pow(max(0, 1 - length(place)), 2) * 0.03 / (away.x * away.y + 0.01);
    result = vec4(tint.rgb * min(rays, 2), 0);
}
#endif
