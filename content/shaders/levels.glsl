// How loud each part of the music's spectrum is, for bars that follow it. Vertices have the number of their part in uv1.x.

uniform vec4 _Levels[23];
uniform vec4 _StartColor = vec4(1), _EndColor = vec4(1);

float level(float number) {
    int i = int(number + 0.5);
    return _Levels[i / 4][i % 4];
}
