namespace Quillon.UI.Shading;

/// <summary>Puts everything with a lit material into fog, which is thicker near the ground and bright towards the light.</summary>
public sealed class FogSettings : Component
{
    const string Keyword = "FOG";
    static readonly int skyId = Shader.Property("_FogColor1"), sunId = Shader.Property("_FogColor2"),
        densityId = Shader.Property("_FogDensity"), scatterId = Shader.Property("_ScatterDist"), heightId = Shader.Property("_FogHeight"),
        heightDensityId = Shader.Property("_HeightDensity");

    [Authored] Color skyColor = new(0.4f, 0.6f, 1);
    [Authored] Color sunColor = new(1, 0.92156863f, 0.015686275f);
    /// <summary>In hundredths.</summary>
    [Authored] float fogDensity = 1;
    /// <summary>Larger keeps the light's colour closer around the light.</summary>
    [Authored] float scatterDist = 8;
    /// <summary>Up to here it is as thick as on the ground.</summary>
    [Authored] float fogHeight = 2;
    [Authored] float heightDensity = 1;

    protected override void OnEnabled()
    {
        Shader.SetGlobal(skyId, (Vector4)skyColor);
        Shader.SetGlobal(sunId, (Vector4)sunColor);
        Shader.SetGlobal(densityId, fogDensity * 0.01f);
        Shader.SetGlobal(scatterId, scatterDist);
        Shader.SetGlobal(heightId, fogHeight);
        Shader.SetGlobal(heightDensityId, heightDensity);
        Shader.SetKeyword(Keyword, true);
    }

    protected override void OnDisabled() => Shader.SetKeyword(Keyword, false);
}
