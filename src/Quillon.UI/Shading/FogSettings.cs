namespace Quillon.UI.Shading;

public enum FogType { None, Linear, Exp, ExpHeight }
public enum FogColor { Flat, SunDirection }

/// <summary>
/// The fog for all lit materials. It can be thicker near the ground, and brighter towards the light. Unless
/// <see cref="AllowMultipleInstances"/> is set, there can be only one such component: the objects of further ones are destroyed.
/// </summary>
public sealed class FogSettings : Component
{
    const string Keyword = "FOG";
    static FogSettings? instance;
    static readonly int typeId = Shader.Property("_FogType"), startId = Shader.Property("_FogStart"), endId = Shader.Property("_FogEnd"),
        skyId = Shader.Property("_FogColor1"), sunId = Shader.Property("_FogColor2"),
        densityId = Shader.Property("_FogDensity"), scatterId = Shader.Property("_ScatterDist"), heightId = Shader.Property("_FogHeight"),
        heightDensityId = Shader.Property("_HeightDensity");

    public static bool AllowMultipleInstances { get; set; }

    [Authored] public bool UseFog { get; set; } = true;
    [Authored] public FogType FogType { get; set; } = FogType.ExpHeight;
    [Authored] public FogColor FogCol { get; set; } = FogColor.SunDirection;
    [Authored] public Color SkyColor { get; set; } = new(0.4f, 0.6f, 1);
    [Authored] public Color SunColor { get; set; } = new(1, 0.92156863f, 0.015686275f);
    /// <summary>The distance at which linear fog begins.</summary>
    [Authored] public float FogStart { get; set; }
    /// <summary>The distance from which linear fog hides everything.</summary>
    [Authored] public float FogEnd { get; set; } = 50;
    /// <summary>The density of the fog, in hundredths.</summary>
    [Authored] public float FogDensity { get; set; } = 1;
    /// <summary>The larger this is, the smaller is the area around the light in which the fog has the light's colour.</summary>
    [Authored] public float ScatterDist { get; set; } = 8;
    /// <summary>The height up to which the fog is as thick as on the ground.</summary>
    [Authored] public float FogHeight { get; set; } = 2;
    [Authored] public float HeightDensity { get; set; } = 1;

    protected override void OnCreated()
    {
        if (!instance) instance = this;
        else if (!AllowMultipleInstances) Object.Destroy();
    }

    protected override void OnEnabled()
    {
        if (instance == this || AllowMultipleInstances) SetupKeywords();
    }

    protected override void OnDisabled()
    {
        if (instance == this || AllowMultipleInstances) Shader.SetKeyword(Keyword, false);
    }

    /// <summary>Passes the settings to the shaders. Call this after a change.</summary>
    public void SetupKeywords()
    {
        Shader.SetGlobal(typeId, (float)FogType);
        Shader.SetGlobal(startId, FogStart);
        Shader.SetGlobal(endId, FogEnd);
        Shader.SetGlobal(skyId, (Vector4)SkyColor);
        Shader.SetGlobal(sunId, (Vector4)(FogCol == FogColor.Flat ? SkyColor : SunColor));
        Shader.SetGlobal(densityId, FogDensity * 0.01f);
        Shader.SetGlobal(scatterId, ScatterDist);
        Shader.SetGlobal(heightId, FogHeight);
        Shader.SetGlobal(heightDensityId, FogType == FogType.ExpHeight ? HeightDensity : 0);
        Shader.SetKeyword(Keyword, UseFog && FogType != FogType.None);
    }
}
