// The far end of the track bends away over a crest and fades. The track sets these vectors when it is built.
// _TrackBendData and _TrackFadeData have y and z of the point where the bend or the fading begins, then how far it reaches along both.

uniform vec4 _TrackBendDirection, _TrackBendData, _TrackFadeData;
uniform float _TrackBend = 0.45;   // how deep it falls where the bend ends, as a fraction of the bend's length

float along(vec3 world, vec4 range) { return dot(world.yz - range.xy, range.zw) / max(dot(range.zw, range.zw), 1e-6); }

vec3 bend(vec3 world) {
    float way = max(0, along(world, _TrackBendData));
    world.yz += _TrackBendDirection.xy * (way * way * _TrackBend * length(_TrackBendData.zw));
    return world;
}

float nearness(vec3 world) { return 1 - clamp(along(world, _TrackFadeData), 0, 1); }
