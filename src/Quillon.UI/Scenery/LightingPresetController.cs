using Quillon.UI.Shading;

namespace Quillon.UI.Scenery;

public enum LightingPreset { MidDay, Afternoon, Dusk, Night }

/// <summary>Gives a scene the light and the fog of a time of day.</summary>
public sealed class LightingPresetController : Component
{
    [Authored] LightingPreset lightingPreset = LightingPreset.Afternoon;
    [Authored] Color ambientSkyColor, ambientHorizonColor, ambientGroundColor;
    [Authored] float fogDensity, fogHeight, fogHeightDensity, scatterPower;
    [Authored] Color fogSunColor, fogSkyColor;
    [Authored] FogType fogType;
    [Authored] FogColor fogColorMode;

    FogSettings? fogSet;

    public void SetPreset()
    {
        switch (lightingPreset)
        {
            case LightingPreset.MidDay: LightingPresetMidDay(); break;
            case LightingPreset.Dusk: LightingPresetDusk(); break;
            case LightingPreset.Night: LightingPresetNight(); break;
            default: LightingPresetAfternoon(); break;
        }
    }

    public void LightingPresetMidDay()
    {
        ambientSkyColor = new(0.18f, 0.32f, 0.59f);
        ambientHorizonColor = new(0.096f, 0.07f, 0.07f);
        ambientGroundColor = new(0.13f, 0, 0.015f);
        fogType = FogType.Exp;
        fogColorMode = FogColor.SunDirection;
        fogDensity = 0.5f;
        fogHeight = 0;
        fogHeightDensity = 0;
        fogSunColor = new(1, 0.6f, 0);
        fogSkyColor = new(0.28f, 0.65f, 0.97f);
        scatterPower = 3;
        Apply();
    }

    public void LightingPresetAfternoon()
    {
        ambientSkyColor = new(0.21f, 0.34f, 0.67f);
        ambientHorizonColor = new(0.85f, 0.39f, 0.4f);
        ambientGroundColor = new(0.15f, 0.26f, 0.53f);
        fogType = FogType.Exp;
        fogColorMode = FogColor.SunDirection;
        fogDensity = 1;
        fogHeight = 0;
        fogHeightDensity = 0;
        fogSunColor = new(1, 0.6f, 0);
        fogSkyColor = new(0.23f, 0.62f, 0.91f);
        scatterPower = 2;
        Apply();
    }

    public void LightingPresetDusk()
    {
        ambientSkyColor = new(0, 0.15f, 0.35f);
        ambientHorizonColor = new(0.59f, 0.35f, 0.35f);
        ambientGroundColor = new(0, 0.01f, 0.02f);
        fogType = FogType.ExpHeight;
        fogColorMode = FogColor.SunDirection;
        fogDensity = 0.5f;
        fogHeight = 6;
        fogHeightDensity = 8;
        fogSunColor = new(0.9f, 0.28f, 0);
        fogSkyColor = new(0.98f, 0.28f, 0.52f);
        scatterPower = 3;
        Apply();
    }

    public void LightingPresetNight()
    {
        ambientSkyColor = new(0.004f, 0.2f, 0.49f);
        ambientHorizonColor = new(0.05f, 0.32f, 0.76f);
        ambientGroundColor = new(0, 0.01f, 0.02f);
        fogType = FogType.Exp;
        fogColorMode = FogColor.Flat;
        fogDensity = 2;
        fogHeight = 6;
        fogHeightDensity = 8;
        fogSunColor = new(0, 0, 0);
        fogSkyColor = new(0, 0.18f, 0.29f);
        scatterPower = 3;
        Apply();
    }

    void Apply()
    {
        SetAmbient();
        SetFog();
    }

    public void SetAmbient() => SceneAmbience.Set(ambientSkyColor, ambientHorizonColor, ambientGroundColor);

    public void SetFog()
    {
        if (!fogSet)
            fogSet = SceneObject.FindAll<FogSettings>() is [var there, ..] ? there : new SceneObject("Fog Settings").Add<FogSettings>();
        fogSet.FogType = fogType;
        fogSet.FogCol = fogColorMode;
        fogSet.SkyColor = fogSkyColor;
        fogSet.SunColor = fogSunColor;
        fogSet.FogDensity = fogDensity;
        fogSet.ScatterDist = scatterPower;
        fogSet.FogHeight = fogHeight;
        fogSet.HeightDensity = fogHeightDensity;
        fogSet.SetupKeywords();
    }
}
