using Kestrine.Game.UI.Renderers;
using Kestrine.Model.Scaling;
using Vantor.Graphics;

namespace Kestrine.Game.Configuration;

/// <summary>Applies the quality level that fits this device, or one that somebody chose.</summary>
public sealed class Scaling(ConfigHandle<ScalingConfig> scalingConfig, KestrineFeatureScaling featureScaling, DeviceSettings deviceSettings)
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
        Drawing.RenderScale = active.module.OfType<ResolutionScalingModule>().FirstOrDefault() is { scale: > 0 } resolution
            ? resolution.scale : 1;
        if (active.module.OfType<KestrineScalingModuleTemplate>().FirstOrDefault() is not { } template) return;
        featureScaling.Module = WithOverrides((KestrineScalingModuleTemplate)template.DeepCopy());
        Drawing.Samples = (int)featureScaling.Module.AntiAliasing;
        // Going over the whole picture once more is for machines that have time to spare.
        OverlayEffect.EnabledByDeviceScaling = featureScaling.Module.AntiAliasing >= Scaling_AntiAliasing.MultiSampling4x;
    }

    /// <summary>What developers switched by hand on this device.</summary>
    KestrineScalingModuleTemplate WithOverrides(KestrineScalingModuleTemplate module)
    {
        if (deviceSettings.ScalingOverride_WhizzbangLevel.Value is var impacts and < WhizzbangLevelOverrideType.NoOverride)
            module.WhizzBangs = (Scaling_WhizzbangLevel)impacts;
        Override(deviceSettings.ScalingOverride_GameTrackEQ, ref module.GameTrackEq);
        Override(deviceSettings.ScalingOverride_GameHUDEQ, ref module.GameHudEq);
        Override(deviceSettings.ScalingOverride_GameTrackVFX, ref module.GameTrackVfx);
        Override(deviceSettings.ScalingOverride_GameTileVFX, ref module.GameTileVfx);
        Override(deviceSettings.ScalingOverride_GameLowPolyWaves, ref module.GameLowPolyWaves);
        if (deviceSettings.ScalingOverride_AntiAliasing.Value is var samples and < AntiAliasingOverrideType.NoOverride)
            module.AntiAliasing = (Scaling_AntiAliasing)samples;
        if (deviceSettings.ScalingOverride_OverrideMinFrameTime.Value)
            module.MinimumFrameTime = deviceSettings.ScalingOverride_OverrideMinFrameTimeValue.Value;
        return module;
    }

    static void Override(PlayerPrefKeyItem<BoolOverrideType> stored, ref bool value)
    {
        if (stored.Value != BoolOverrideType.NoOverride) value = stored.Value == BoolOverrideType.True;
    }
}
