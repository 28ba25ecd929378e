// Bars that follow the music. Each vertex knows its sample, and how far that moves it: in uv1.x and in its normal.

uniform vec4 _Levels[8];
uniform vec4 _StartColor = vec4(1), _EndColor = vec4(1);

float level(float sample) {
    int i = int(sample + 0.5);
    return _Levels[i / 4][i % 4];
}
