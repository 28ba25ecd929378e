namespace Quillon.UI.Scenery;

/// <summary>The lighting of 3D objects behind dialogs: ambient light, and a rim light.</summary>
public sealed class DialogLighting : Component
{
    [Authored] Color ambientSkyColor = Color.White;
    [Authored] Color ambientHorizonColor = new(0.5f, 0.5f, 0.5f);
    [Authored] Color ambientGroundColor = new(0.5f, 0.5f, 0.5f);
    [Authored] Color rimColor = new(1, 0.92156863f, 0.015686275f);
    [Authored] float rimIntensity = 1;
    [Authored] RimLight? rimLight = null;

    protected override void OnCreated() => UpdateLights();

    public void UpdateLights()
    {
        SceneAmbience.Set(ambientSkyColor, ambientHorizonColor, ambientGroundColor);
        if (!rimLight) rimLight = CreateLight();
        rimLight.Color = rimColor;
        rimLight.Intensity = rimIntensity;
    }

    RimLight CreateLight() => Object.TryGet<RimLight>(out var there) ? there : Object.Add<RimLight>();
}
