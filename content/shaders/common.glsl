// Shared by all shaders: the vertex layout, and the values that the engine sets.

uniform mat4 _World, _ViewProjection;
uniform vec4 _CameraPosition;
uniform vec4 _TargetSize;     // width, height and their reciprocals
uniform float _RoomBeside;    // how far a wider window reaches beyond each side of the picture, in picture widths
uniform vec4 _Time;           // game time, frame step, real time, frame number

#ifdef VERTEX
    #define varying out
    layout(location = 0) in vec3 position;
    layout(location = 1) in vec3 normal;
    layout(location = 2) in vec4 tangent;
    layout(location = 3) in vec4 color;
    layout(location = 4) in vec2 uv0;
    layout(location = 5) in vec4 uv1;
    layout(location = 6) in vec4 uv2;
#else
    #define varying in
    out vec4 result;          // multiplied by its alpha
#endif

vec4 premultiplied(vec4 c) { return vec4(c.rgb * c.a, c.a); }

// Limits the brightness of the light around notes. Yellow and white look far brighter than red or blue, and would outshine the notes.
vec3 evenlyBright(vec3 c) { return c * min(1, 0.45 / max(dot(c, vec3(0.2126, 0.7152, 0.0722)), 0.001)); }
