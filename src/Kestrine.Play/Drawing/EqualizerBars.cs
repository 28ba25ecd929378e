namespace Kestrine.Play.Drawing;

/// <summary>Passes the loudness of the music's frequency bands to levels.glsl, the shader that moves a mesh of bars.</summary>
sealed class EqualizerBars(Material material)
{
    /// <summary>The number of values that fit into the array in levels.glsl.</summary>
    const int MostSamples = 92;

    static readonly int LevelsId = Shader.Property("_Levels"), StartColorId = Shader.Property("_StartColor"),
        EndColorId = Shader.Property("_EndColor");

    readonly Vector4[] levels = new Vector4[MostSamples / 4];

    public Material Material => material;

    public void SetLevels(float[] samples)
    {
        for (var i = 0; i < MostSamples; i++) levels[i / 4][i % 4] = samples[i % samples.Length];
        material.Properties.Set(LevelsId, levels);
    }

    public void SetColors(Color start, Color end)
    {
        material.Properties.Set(StartColorId, start);
        material.Properties.Set(EndColorId, end);
    }
}
