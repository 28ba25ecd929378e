using System.Globalization;

namespace Kestrine.Workshop.Overlay;

/// <summary>A panel with the graphics quality chosen for this device, and switches that override it. Overrides are saved.</summary>
public sealed class QAOverlayScalingElement : QAOverlayElement
{
    [Inject] readonly Scaling scaling = null!;
    [Inject] readonly KestrineFeatureScaling features = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;

    readonly List<(UIToggle Toggle, Func<bool> IsOn)> switches = [];
    TamberText state = null!;

    protected override void Setup(ToolList controls)
    {
        state = controls.Status();

        var looks = controls.Row();
        Switch(looks, "Track's equaliser", () => features.GameTrackEqualizersActive, features.OverrideTrackEqualizersActive);
        Switch(looks, "HUD's equaliser", () => features.GameHUDEqualizersActive, features.OverrideGameHUDEqualizersActive);
        var effects = controls.Row();
        Switch(effects, "Track's effects", () => features.GameTrackVFXActive, features.OverrideGameTrackVFXActive);
        Switch(effects, "Tiles' effects", () => features.GameTileVFXActive, features.OverrideGameTileVFXActive);
        Switch(controls, "Waves", () => features.GameLowPolyWavesEnabled, features.OverrideGameLowPolyWavesEnabled);
        var impacts = controls.Row();
        foreach (var level in Enum.GetValues<Scaling_WhizzbangLevel>())
            impacts.Button($"Impacts: {level}", () => Change(() => features.OverrideWhizzbangLevel(level)));

        var edges = controls.Row();
        foreach (var samples in Enum.GetValues<Scaling_AntiAliasing>())
            edges.Button($"Edges ×{(int)samples}", () => Change(() => features.OverrideAntiAliasing(samples)));
        var textures = controls.Row();
        foreach (var quality in Enum.GetValues<Scaling_TextureQuality>())
            textures.Button($"Textures ÷{1 << (int)quality}", () => Change(() => features.OverrideTextureQuality(quality)));
        Switch(controls, "Textures are sharp where they lie aslant", () => features.HasSharpSlopes, on =>
            features.OverrideAnisotropicTextures(on ? Scaling_AnisotropicTextures.PerTexture : Scaling_AnisotropicTextures.Disabled));

        var densities = controls.Row();
        foreach (var option in features.DpiOptions)
            densities.Button(
                option.DPI.ToString("0 dpi", CultureInfo.InvariantCulture) + (option.Default ? ", usual" : ""),
                () => Change(() => features.OverrideDPIOption(option)));
        Switch(controls, "No cap on the frame rate", static () => Scaling.DisableCap, static isOff => Scaling.DisableCap = isOff);

        controls.Button("As configured", () => Change(() =>
        {
            // ResetToDefaults resets only the effects of a play, so resolution, texture quality and frame rate are reset here.
            Scaling.DisableCap = false;
            deviceSettings.Developer.ScalingOverride_AntiAliasing.Reset();
            deviceSettings.Developer.ScalingOverride_TextureQuality.Reset();
            deviceSettings.Developer.ScalingOverride_AnisotropicFiltering.Reset();
            features.OverrideDPIOption(null);
            features.ResetToDefaults();
        }));
    }

    protected override void Refresh()
    {
        state.SetLocalisedText($"{scaling}, {features.ActiveDPIOption.DPI:0} dpi, impacts {features.WhizzbangLevel}");
        foreach (var (toggle, isOn) in switches) toggle.IsOn = isOn();
    }

    void Switch(ToolList row, string text, Func<bool> isOn, Action<bool> change) => switches.Add((row.Toggle(text, isOn(), value =>
    {
        if (value != isOn()) Change(() => change(value));
    }), isOn));

    void Change(Action change)
    {
        change();
        Refresh();
        Object.GetInParents<QAOverlayDialog>()!.ShowQuality();
        cheats.Say("From the next song on");
    }
}
