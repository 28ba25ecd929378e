using System.Globalization;
using Kestrine.Model.Scaling;

namespace Kestrine.Game.Configuration;

/// <summary>Applies the quality level that fits this device, or one that was chosen by hand.</summary>
public sealed class Scaling(
    ConfigHandle<ScalingConfig> scalingConfig, ConfigHandle<GameConfig> gameConfig, KestrineFeatureScaling featureScaling,
    PerfGameData perfGameData)
{
    const string Channel = "Scaling";
    const int NoCap = 999;

    static bool disableCap;

    /// <summary>The quality level from a launch option, which replaces the device's own.</summary>
    public static string? ForcedLevel { get; set; }

    /// <summary>Whether quality levels no longer set the frame rate.</summary>
    public static bool DisableCap
    {
        get => disableCap;
        set
        {
            disableCap = value;
            Time.TargetFrameRate = NoCap;
        }
    }

    /// <summary>The configurations that were applied last: the quality levels, and the changes to them for A/B test groups.</summary>
    (ScalingConfig, GameConfig)? appliedConfig;
    ScalingLevel? active;

    public string ScalingLevelId => active?.id ?? "";
    /// <summary>
    /// The window's size, whatever the render resolution is. It changes when the window is resized, or moved to another screen.
    /// </summary>
    public static Vector2 DefaultScreenSize => new(Display.Width, Display.Height);
    public static float DefaultDpi => Display.Dpi;

    /// <summary>
    /// Applies the configured quality level. Called at the start of the game and of each session, since the configuration and the stored
    /// overrides may be new.
    /// </summary>
    [Inject]
    public void ApplyFromConfig()
    {
        var config = (scalingConfig.Data, gameConfig.Data);
        if (config != appliedConfig)
        {
            var level = active;
            var scale = featureScaling.LevelRenderScale;
            appliedConfig = config;
            active = null;
            featureScaling.LevelRenderScale = 1;
            SetScalingLevel(ForcedLevel);

            // A configuration that has no level for this device changes nothing.
            if (active == null)
            {
                active = level;
                featureScaling.LevelRenderScale = scale;
            }

            Logger.InfoCh(Channel, "Active graphics scaling level:", active?.id ?? "NULL");
            perfGameData.SetCurrentQuality(active?.id ?? "NULL");
        }

        featureScaling.Apply();
    }

    /// <summary>
    /// Sets a quality level, or the device's own if there is no such level. A play's effects change with the next
    /// <see cref="ApplyFromConfig"/>.
    /// </summary>
    public void SetScalingLevel(string? scalingLevelId)
    {
        PlatformScaling scaling = new(scalingConfig.Data, Engine.Platform.Facts, Engine.Platform.Size);
        var level = (string.IsNullOrEmpty(scalingLevelId) ? null : scaling.Find(scalingLevelId)) ?? scaling.CalculateQualityLevel();
        if (level == null || level == active) return;
        active = level;
        Logger.Info(scaling.ToString());
        Logger.Info("PlatformScaling set to " + level.id);
        foreach (var module in level.module) Set(module);
    }

    /// <summary>
    /// Applies one module of a quality level. Modules that this engine doesn't use (levels of shaders, bones, light counts) are ignored.
    /// </summary>
    void Set(ScalingModule module)
    {
        switch (module)
        {
            case AntiAliasingScalingModule edges:
                Drawing.Samples = edges.sampleCount switch
                {
                    AASampleCount.Two => 2, AASampleCount.Four => 4, AASampleCount.Eight => 8, _ => 0,
                };
                break;
            case RefreshRateScalingModule frames when !DisableCap:
                Time.TargetFrameRate = frames.fps switch { RefreshRate.Sixty => 60, RefreshRate.OneHunderedAndTwenty => 120, _ => 30 };
                if (frames.vSyncCount >= 0) Time.VSync = frames.vSyncCount;
                break;
            case LodScalingModule detail:
                LodQualityModule.LOD = detail.lodLevel;
                break;
            case ResolutionScalingModule resolution:
                var scale = RenderResolution.GetScale(resolution, DefaultDpi, DefaultScreenSize.X, DefaultScreenSize.Y);
                Logger.Info(string.Create(CultureInfo.InvariantCulture,
                    $"SetResolution: {Display.Width * scale:0}x{Display.Height * scale:0}"
                    + $", scale: {RenderResolution.GetWantedScale(resolution, DefaultDpi):0.##}"
                    + $"({RenderResolution.GetOwnScale(resolution):0.##} vs {RenderResolution.GetDpiScale(resolution, DefaultDpi):0.##})"
                    + $", original: {Display.Width}x{Display.Height}"));
                featureScaling.LevelRenderScale = scale;
                Drawing.RenderScale = scale;
                break;
            case ShaderScalingModule shaders:
                SetKeywords(shaders.enabledKeywords, true);
                SetKeywords(shaders.disabledKeywords, false);
                break;
            case TextureScalingModule textures:
                featureScaling.SetTextureDetail(textures.largestMipToUse, textures.anisoFilteringEnabled);
                break;
            case KestrineScalingModuleTemplate features:
                featureScaling.KestrineScalingModuleSet(FindReplacement() ?? features);
                break;
        }
    }

    static void SetKeywords(string names, bool on)
    {
        foreach (var name in names.Split(',', StringSplitOptions.RemoveEmptyEntries)) Shader.SetKeyword(name, on);
    }

    /// <summary>Returns another level's settings if the player's A/B test group uses them, otherwise null.</summary>
    KestrineScalingModuleTemplate? FindReplacement()
    {
        foreach (var instead in gameConfig.Data.Config?.scalingLevelABTestingOverrides ?? [])
        {
            if (instead is not { group.level: { } original, level: { } level } || original.id != ScalingLevelId) continue;
            if (level.module.OfType<KestrineScalingModuleTemplate>().FirstOrDefault() is not { } features) continue;
            Logger.InfoCh(Channel, $"KestrineScalingModuleSet used replacement level {level.id} instead of the original {original.id}");
            return features;
        }
        return null;
    }

    public override string ToString() => "Scaling Level = " + ScalingLevelId;
}
