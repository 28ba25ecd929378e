// Places a ribbon's vertices along its path. _Vectors has three vectors for each section of the path: its directions at both ends, then
// its corners at the start, then those at the end.

uniform float _InteractionAlpha = 1;
#ifdef VERTEX
uniform vec4 _Vectors[156];
uniform float _VectorsPerSegment = 0;    // 0 when the vertices are in their places already
uniform float _Speed = 1;                // of the track, in units a second
uniform float _FadeEndTime = -100;       // the part before this time has been held
uniform float _DepthValueOffset = 0;     // larger is nearer, where ribbons cross

struct PathPoint { vec3 place, facing; float ahead; };   // ahead: seconds from the part that has been held

PathPoint follow() {
    PathPoint point = PathPoint(position, normal, 0);
    float time = uv1.x;
    if (_VectorsPerSegment > 0) {
        int section = int(uv1.x + 0.5) * 3;
        vec2 at = clamp(uv2.xy, 0, 1);
        vec4 edge = mix(_Vectors[section + 1], _Vectors[section + 2], at.y);
        vec2 place = mix(edge.xy, edge.zw, at.x);
        float angle = mix(_Vectors[section].x, _Vectors[section].y, at.y);
        point.place = vec3(place.x, position.y, place.y);
        point.facing = vec3(normal.x * cos(angle) - normal.z * sin(angle), normal.y, normal.z * cos(angle) + normal.x * sin(angle));
        time = place.y / _Speed;
    }
    point.ahead = time - _FadeEndTime;
    return point;
}

vec4 project(vec3 world) {
    vec4 projected = _ViewProjection * vec4(world, 1);
    // Keeps overlapping surfaces in order. The offsets between two ribbons are larger than those between the surfaces of one ribbon.
    projected.z -= (tangent.x * 0.000005 + _DepthValueOffset * 0.02) * projected.w;
    return projected;
}
#endif
