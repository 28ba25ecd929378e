using Kestrine.Game.Developer;
using Kestrine.Game.UI.Renderers;
using Kestrine.Model.Scaling;
using Vantor.Graphics;

namespace Kestrine.Game.Configuration;

/// <summary>Applies the quality level that fits this device, or one that somebody chose.</summary>
public sealed class Scaling(
    ConfigHandle<ScalingConfig> scalingConfig, KestrineFeatureScaling featureScaling, DeviceSettings deviceSettings,
    PerfGameData perfGameData)
{
    const string Channel = "Scaling";

    /// <summary>From a launch option: holds instead of what the device would get.</summary>
    public static string? ForcedLevel { get; set; }

    ScalingLevel? active;

    public string ScalingLevelId => active?.id ?? "";

    /// <summary>Also after new configuration, or a change of the stored overrides.</summary>
    [Inject]
    public void ApplyFromConfig() => SetScalingLevel(ForcedLevel);

    /// <summary>Without such a level, the device gets its own.</summary>
    public void SetScalingLevel(string? scalingLevelId)
    {
        PlatformScaling scaling = new(scalingConfig.Data, Engine.Platform.Facts, Engine.Platform.Size);
        active = (scalingLevelId != null ? scaling.Find(scalingLevelId) : null) ?? scaling.CalculateQualityLevel();
        Logger.InfoCh(Channel, "Active graphics scaling level:", active?.id ?? "NULL");
        if (active == null) return;
        perfGameData.SetCurrentQuality(active.id);
        Drawing.RenderScale = 1;
        foreach (var module in active.module) Set(module);
    }

    /// <summary>What this engine has no use for (levels of shaders, bones, light counts) changes nothing.</summary>
    void Set(ScalingModule module)
    {
        switch (module)
        {
            case AntiAliasingScalingModule edges:
                Drawing.Samples = edges.sampleCount == AASampleCount.Off ? 0 : 1 << (int)edges.sampleCount;
                break;
            case RefreshRateScalingModule frames:
                Time.TargetFrameRate = frames.fps switch { RefreshRate.Sixty => 60, RefreshRate.OneHunderedAndTwenty => 120, _ => 30 };
                if (frames.vSyncCount >= 0) Time.VSync = frames.vSyncCount;
                break;
            case LodScalingModule detail:
                LodQualityModule.LOD = detail.lodLevel;
                break;
            case ResolutionScalingModule resolution:
                Drawing.RenderScale = RenderResolution.GetScale(resolution, Display.Dpi, Display.Width, Display.Height);
                break;
            case KestrineScalingModuleTemplate features:
                SetFeatures(WithOverrides((KestrineScalingModuleTemplate)features.DeepCopy()));
                break;
        }
    }

    void SetFeatures(KestrineScalingModuleTemplate features)
    {
        featureScaling.Module = features;
        featureScaling.SetMenuFrameRates();
        Drawing.Samples = (int)features.AntiAliasing;
        // Going over the whole picture once more is for machines that have time to spare.
        OverlayEffect.EnabledByDeviceScaling = features.AntiAliasing >= Scaling_AntiAliasing.MultiSampling4x;
        float? wanted = deviceSettings.Developer.ScalingOverride_OverrideTargetDPI.Value
            ? deviceSettings.Developer.ScalingOverride_OverrideTargetDPIValue.Value : null;
        var density = RenderResolution.Choose(RenderResolution.GetDpiOptions(features.TargetDPI, Display.Dpi), wanted, Display.Dpi);
        if (density < Display.Dpi) Drawing.RenderScale = density / Display.Dpi;
    }

    /// <summary>What developers switched by hand on this device.</summary>
    KestrineScalingModuleTemplate WithOverrides(KestrineScalingModuleTemplate module)
    {
        if (deviceSettings.Developer.ScalingOverride_WhizzbangLevel.Value is var impacts and < WhizzbangLevelOverrideType.NoOverride)
            module.WhizzBangs = (Scaling_WhizzbangLevel)impacts;
        Override(deviceSettings.Developer.ScalingOverride_GameTrackEQ, ref module.GameTrackEq);
        Override(deviceSettings.Developer.ScalingOverride_GameHUDEQ, ref module.GameHudEq);
        Override(deviceSettings.Developer.ScalingOverride_GameTrackVFX, ref module.GameTrackVfx);
        Override(deviceSettings.Developer.ScalingOverride_GameTileVFX, ref module.GameTileVfx);
        Override(deviceSettings.Developer.ScalingOverride_GameLowPolyWaves, ref module.GameLowPolyWaves);
        if (deviceSettings.Developer.ScalingOverride_AntiAliasing.Value is var samples and < AntiAliasingOverrideType.NoOverride)
            module.AntiAliasing = (Scaling_AntiAliasing)samples;
        if (deviceSettings.Developer.ScalingOverride_VSync.Value is var refreshes and < VSyncOverrideType.NoOverride)
            module.VSync = (Scaling_Vsync)refreshes;
        if (deviceSettings.Developer.ScalingOverride_OverrideTargetFrameRate.Value)
            module.Fps = deviceSettings.Developer.ScalingOverride_OverrideTargeFrameRateValue.Value;
        if (deviceSettings.Developer.ScalingOverride_OverrideMinFrameTime.Value)
            module.MinimumFrameTime = deviceSettings.Developer.ScalingOverride_OverrideMinFrameTimeValue.Value;
        if (deviceSettings.Developer.DebugSettings_OverrideShowSwitchHoldBasicVisuals.Value) module.switchHoldScaling = null;
        return module;
    }

    static void Override(PlayerPrefKeyItem<BoolOverrideType> stored, ref bool value)
    {
        if (stored.Value != BoolOverrideType.NoOverride) value = stored.Value == BoolOverrideType.True;
    }
}
