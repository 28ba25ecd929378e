// Bars that follow the music. Each vertex knows its sample, in uv1.x.

uniform vec4 _Levels[23];
uniform vec4 _StartColor = vec4(1), _EndColor = vec4(1);

float level(float number) {
    int i = int(number + 0.5);
    return _Levels[i / 4][i % 4];
}
