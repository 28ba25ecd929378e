/*
 * Builds the settings in use from the quality level's own settings and the stored overrides, and
 * passes them to the engine. Call KestrineScalingModuleSet first and then Apply, which copies the
 * level's settings, puts the overrides on top, keeps the result in Module and sets frame rates,
 * resolution, textures and anti-aliasing. The Apply methods for single features change the
 * graphics only, while the Override methods also change Module and the stored value. An override
 * that equals the level's own setting is stored as no override, so the device goes on following
 * its level.
 */
using System.Globalization;
using Quillon.UI.Shading;

namespace Kestrine.Game.Configuration;

/// <summary>Applies the settings of the quality level, and the developers' overrides, which are stored on this device.</summary>
public sealed partial class KestrineFeatureScaling
{
    const string Channel = "Scaling";

    [Inject] readonly DeviceSettings deviceSettings = null!;

    /// <summary>
    /// The quality level's settings without overrides. The Override methods compare with them to
    /// decide whether a choice has to be stored, so they mustn't be changed through Module.
    /// </summary>
    KestrineScalingModuleTemplate? defaultKestrineScaling;
    (int SkippedLevels, bool Anisotropic) textureDetail = (0, true);

    public List<KestrineDPIOption> DpiOptions { get; private set; } = [];
    /// <summary>
    /// If no option is marked as the default, as in the empty list before the first Apply, Find
    /// returns an option whose fields are all zero.
    /// </summary>
    public KestrineDPIOption DefaultDPIOption => DpiOptions.Find(static option => option.Default);
    public KestrineDPIOption ActiveDPIOption { get; private set; }

    /// <summary>The highest render scale that the quality level allows, as a fraction of the screen's size.</summary>
    public float LevelRenderScale { get; set; } = 1;

    DeveloperSettings Stored => deviceSettings.Developer;

    /// <summary>Sets the quality level's own settings. They are used from the next <see cref="Apply"/> on.</summary>
    public void KestrineScalingModuleSet(KestrineScalingModuleTemplate? template) => defaultKestrineScaling = template;

    public void Apply()
    {
        if (defaultKestrineScaling == null) Logger.LogCh(Channel, "KestrineFeatureScaling.Apply but no config set - using DEFAULT");
        // The fallback is also kept in the field, so that the Override methods have something to
        // compare with. It stays until KestrineScalingModuleSet replaces it.
        var usual = defaultKestrineScaling ??= new()
        {
            WhizzBangs = Scaling_WhizzbangLevel.High, VSync = Scaling_Vsync.EveryVBlank, GameTrackEq = true, GameHudEq = true,
            GameTrackVfx = true, GameTileVfx = true, GameLowPolyWaves = true, Fps = 60, MaxWhizzBangsPerFrame = -1, TargetDPI = -1,
        };

        // The overrides go into a copy. Written into the original, they would become the usual
        // values, and removing an override would no longer bring the level's setting back.
        Module = WithOverrides((KestrineScalingModuleTemplate)usual.DeepCopy());
        // Has to follow the assignment of Module, since the rates are read from there. Each Apply
        // therefore ends with the menus' frame rates, even if those of a song were set before.
        SetMenuFrameRates();

        DpiOptions = RenderResolution.GetDpiOptions(Module.TargetDPI, Display.Dpi);
        // Null stands for no choice by a developer. The flag decides this, so the -1 that is
        // stored without an override isn't passed on as a density.
        ApplyDPI(RenderResolution.Choose(
            DpiOptions, Stored.ScalingOverride_OverrideTargetDPI.Value ? Stored.ScalingOverride_OverrideTargetDPIValue.Value : null,
            Display.Dpi));
        SetTextureDetail((int)TextureQuality, HasSharpSlopes);
        ApplyAntiAliasing(Module.AntiAliasing);

        Logger.LogCh(Channel, "KestrineFeatureScaling.Apply:" + GetDebugInfo());
    }

    /// <summary>
    /// Each stored number is checked before its cast, so NoOverride and unknown numbers leave the
    /// level's setting as it is. The casts keep the number, so both enums of a pair must number
    /// their values alike.
    /// </summary>
    KestrineScalingModuleTemplate WithOverrides(KestrineScalingModuleTemplate module)
    {
        if (Stored.ScalingOverride_WhizzbangLevel.Value is var impacts and >= 0 and < WhizzbangLevelOverrideType.NoOverride)
            module.WhizzBangs = (Scaling_WhizzbangLevel)impacts;
        Take(Stored.ScalingOverride_GameTrackEQ, ref module.GameTrackEq);
        Take(Stored.ScalingOverride_GameHUDEQ, ref module.GameHudEq);
        Take(Stored.ScalingOverride_GameTrackVFX, ref module.GameTrackVfx);
        Take(Stored.ScalingOverride_GameTileVFX, ref module.GameTileVfx);
        Take(Stored.ScalingOverride_GameLowPolyWaves, ref module.GameLowPolyWaves);

        // NoOverride is 30 and the last real level is 3, so the check ends at EighthRes. A check
        // for less than NoOverride would let 4 to 29 through.
        if (Stored.ScalingOverride_TextureQuality.Value is var finest and >= 0 and <= TextureQualityOverrideType.EighthRes)
            module.TextureQuality = (Scaling_TextureQuality)finest;
        if (Stored.ScalingOverride_AnisotropicFiltering.Value is var slopes and >= 0 and <= AnisotropicFilteringOverrideType.ForceOn)
            module.AnisotropicTextures = (Scaling_AnisotropicTextures)slopes;
        // The sample counts 0, 2, 4 and 8 have gaps, so a range check would accept 3. IsDefined
        // rejects it, but accepts NoOverride, which is why that is excluded separately.
        if (Stored.ScalingOverride_AntiAliasing.Value is var samples and not AntiAliasingOverrideType.NoOverride && Enum.IsDefined(samples))
            module.AntiAliasing = (Scaling_AntiAliasing)samples;

        if (Stored.ScalingOverride_VSync.Value is var refreshes and >= 0 and <= VSyncOverrideType.EverySecondVBlank)
            module.VSync = (Scaling_Vsync)refreshes;
        // A plain number has no NoOverride value, so a separate flag tells whether the stored one
        // counts.
        if (Stored.ScalingOverride_OverrideTargetFrameRate.Value) module.Fps = Stored.ScalingOverride_OverrideTargeFrameRateValue.Value;
        if (Stored.ScalingOverride_OverrideMinFrameTime.Value)
            module.MinimumFrameTime = Stored.ScalingOverride_OverrideMinFrameTimeValue.Value;

        return module;
    }

    static void Take(PlayerPrefKeyItem<BoolOverrideType> stored, ref bool value)
    {
        if (stored.Value is BoolOverrideType.True or BoolOverrideType.False) value = stored.Value == BoolOverrideType.True;
    }

    public void ApplyDPI(KestrineDPIOption? option)
    {
        if (option is not { } chosen) return;
        ActiveDPIOption = chosen;
        // With an option of 240 on a screen of 480, the scale is 0.5, or 0.4 if LevelRenderScale
        // is 0.4. An option of 600 is clamped to 1. Setting LevelRenderScale only stores it, so a
        // change needs another call of this method.
        Drawing.RenderScale = Math.Min(LevelRenderScale, Math.Clamp(chosen.DPI / Display.Dpi, 0, 1));
        Logger.LogCh(Channel, string.Create(CultureInfo.InvariantCulture,
            $"SetResolution: {(int)(Display.Width * Drawing.RenderScale)}x{(int)(Display.Height * Drawing.RenderScale)}"
                + $", Scale: {Drawing.RenderScale:0.##}, OriginalResoultion: {Display.Width}x{Display.Height}"));
    }

    public bool HasSharpSlopes => IsOn(AnisotropicTextures);

    /// <summary>
    /// Whether textures are filtered anisotropically. PerTexture means the same as ForceOn, since textures have no settings of their own
    /// for this.
    /// </summary>
    static bool IsOn(Scaling_AnisotropicTextures mode) =>
        mode is Scaling_AnisotropicTextures.PerTexture or Scaling_AnisotropicTextures.ForceOn;

    /// <summary>Sets both values, since the graphics card only takes them together.</summary>
    public void SetTextureDetail(int skippedLevels, bool anisotropic)
    {
        // Remembered so that ApplyTextureQuality and ApplyAnisotropicFiltering can change one
        // value and send the other again unchanged.
        textureDetail = (skippedLevels, anisotropic);
        Drawing.SetTextureDetail(skippedLevels, anisotropic);
    }

    // These methods change the graphics until the next Apply, and store nothing.

    public void ApplyTextureQuality(Scaling_TextureQuality quality) => SetTextureDetail((int)quality, textureDetail.Anisotropic);

    public void ApplyAnisotropicFiltering(Scaling_AnisotropicTextures mode) => SetTextureDetail(textureDetail.SkippedLevels, IsOn(mode));

    public static void ApplyVSync(Scaling_Vsync refreshes) => Time.VSync = (int)refreshes;

    public static void ApplyFPS(int fps, bool callNativeRefreshRate) =>
        DeviceScreenRefreshRate.SetTargetRefreshRate(fps, callNativeRefreshRate);

    public static void ApplyAntiAliasing(Scaling_AntiAliasing samples)
    {
        Drawing.Samples = (int)samples;
        // The overlay needs another pass over the whole screen, which is only for fast machines.
        OverlayEffect.EnabledByDeviceScaling = samples >= Scaling_AntiAliasing.MultiSampling4x;
    }

    // Each of these methods changes the current setting and the stored override. Call Apply first, since it creates the settings.

    public void OverrideWhizzbangLevel(Scaling_WhizzbangLevel level)
    {
        Module!.WhizzBangs = level;
        // An undefined level is used for now but stored as NoOverride, so it is gone after the
        // next Apply.
        Stored.ScalingOverride_WhizzbangLevel.Value = level == defaultKestrineScaling!.WhizzBangs || !Enum.IsDefined(level)
            ? WhizzbangLevelOverrideType.NoOverride : (WhizzbangLevelOverrideType)level;
    }

    public void OverrideTrackEqualizersActive(bool active) =>
        Override(active, ref Module!.GameTrackEq, defaultKestrineScaling!.GameTrackEq, Stored.ScalingOverride_GameTrackEQ);

    public void OverrideGameHUDEqualizersActive(bool active) =>
        Override(active, ref Module!.GameHudEq, defaultKestrineScaling!.GameHudEq, Stored.ScalingOverride_GameHUDEQ);

    public void OverrideGameTrackVFXActive(bool active) =>
        Override(active, ref Module!.GameTrackVfx, defaultKestrineScaling!.GameTrackVfx, Stored.ScalingOverride_GameTrackVFX);

    public void OverrideGameTileVFXActive(bool active) =>
        Override(active, ref Module!.GameTileVfx, defaultKestrineScaling!.GameTileVfx, Stored.ScalingOverride_GameTileVFX);

    public void OverrideGameLowPolyWavesEnabled(bool enabled) =>
        Override(enabled, ref Module!.GameLowPolyWaves, defaultKestrineScaling!.GameLowPolyWaves, Stored.ScalingOverride_GameLowPolyWaves);

    /// <summary>
    /// If the usual value is true, switching off stores False, and switching on again stores
    /// NoOverride rather than True. The ref parameter writes straight into the field of Module.
    /// </summary>
    static void Override(bool value, ref bool now, bool usual, PlayerPrefKeyItem<BoolOverrideType> stored)
    {
        now = value;
        stored.Value = value == usual ? BoolOverrideType.NoOverride
            : value ? BoolOverrideType.True
            : BoolOverrideType.False;
    }

    public void OverrideTextureQuality(Scaling_TextureQuality quality)
    {
        ApplyTextureQuality(Module!.TextureQuality = quality);
        Stored.ScalingOverride_TextureQuality.Value = quality == defaultKestrineScaling!.TextureQuality || !Enum.IsDefined(quality)
            ? TextureQualityOverrideType.NoOverride : (TextureQualityOverrideType)quality;
    }

    public void OverrideAnisotropicTextures(Scaling_AnisotropicTextures mode)
    {
        ApplyAnisotropicFiltering(Module!.AnisotropicTextures = mode);
        Stored.ScalingOverride_AnisotropicFiltering.Value = mode == defaultKestrineScaling!.AnisotropicTextures || !Enum.IsDefined(mode)
            ? AnisotropicFilteringOverrideType.NoOverride : (AnisotropicFilteringOverrideType)mode;
    }

    public void OverrideAntiAliasing(Scaling_AntiAliasing samples)
    {
        ApplyAntiAliasing(Module!.AntiAliasing = samples);
        Stored.ScalingOverride_AntiAliasing.Value = samples == defaultKestrineScaling!.AntiAliasing || !Enum.IsDefined(samples)
            ? AntiAliasingOverrideType.NoOverride : (AntiAliasingOverrideType)samples;
    }

    public void OverrideVSync(Scaling_Vsync refreshes)
    {
        ApplyVSync(Module!.VSync = refreshes);
        Stored.ScalingOverride_VSync.Value =
            refreshes == defaultKestrineScaling!.VSync || !Enum.IsDefined(refreshes)
                ? VSyncOverrideType.NoOverride : (VSyncOverrideType)refreshes;
    }

    public void OverrideFPS(int fps)
    {
        // Takes effect at once, even in the menus. The next Apply returns to MenuFps if that is
        // above 0, and then fps only counts during songs.
        ApplyFPS(Module!.Fps = fps, SetsNativeRefreshRate);
        Stored.ScalingOverride_OverrideTargeFrameRateValue.Value = fps;
        Stored.ScalingOverride_OverrideTargetFrameRate.Value = fps != defaultKestrineScaling!.Fps;
    }

    public void OverrideMinFrameTime(float seconds)
    {
        Module!.MinimumFrameTime = seconds;
        Stored.ScalingOverride_OverrideMinFrameTimeValue.Value = seconds;
        // The comparison is exact, so even a tiny difference from the level's value counts as an
        // override.
        Stored.ScalingOverride_OverrideMinFrameTime.Value = seconds != defaultKestrineScaling!.MinimumFrameTime;
    }

    /// <param name="option">Null removes the developer's choice, but changes the graphics only with the next <see cref="Apply"/>.</param>
    public void OverrideDPIOption(KestrineDPIOption? option)
    {
        ApplyDPI(option);
        // False for null as well as for the default option, so choosing the default also removes
        // the stored choice.
        var isOverride = option is { Default: false };
        Stored.ScalingOverride_OverrideTargetDPI.Value = isOverride;
        Stored.ScalingOverride_OverrideTargetDPIValue.Value = isOverride ? option!.Value.DPI : -1;
    }

    /// <summary>Removes the overrides of a play's effects. Those of the resolution and the frame rate are kept.</summary>
    public void ResetToDefaults()
    {
        // Apply has to come after the resets, since it reads the stored values again. Overrides of
        // textures, anti-aliasing, VSync and the minimum frame time aren't reset here either.
        Stored.ScalingOverride_WhizzbangLevel.Reset();
        Stored.ScalingOverride_GameTrackEQ.Reset();
        Stored.ScalingOverride_GameHUDEQ.Reset();
        Stored.ScalingOverride_GameTrackVFX.Reset();
        Stored.ScalingOverride_GameTileVFX.Reset();
        Stored.ScalingOverride_GameLowPolyWaves.Reset();
        Apply();
    }

    public string GetDebugInfo()
    {
        // The default density is put in angle brackets: 160, 240 and 320 with 240 as the default
        // give 160|<240>|320.
        var densities = DpiOptions.Select(static option =>
        {
            var density = option.DPI.ToString("0.##", CultureInfo.InvariantCulture);
            return option.Default ? $"<{density}>" : density;
        });
        return $"KestrineFeatureScaling:\nDefault: {Describe(defaultKestrineScaling)}\nActive: {Describe(Module)}\n"
            + $"DPIOptions: [{string.Join('|', densities)}]\n";
    }

    /// <summary>
    /// Lists only some of the settings. Texture quality, anti-aliasing and VSync, for example,
    /// don't appear in the log.
    /// </summary>
    static string Describe(KestrineScalingModuleTemplate? module) => module == null
        ? "[KestrineScalingModuleTemplate NULL]" : string.Create(CultureInfo.InvariantCulture,
        $"[KestrineScalingModuleTemplate WhizzBangs:{module.WhizzBangs} GameTrackEq:{module.GameTrackEq} GameHudEq:{module.GameHudEq}"
            + $" GameTrackVfx:{module.GameTrackVfx} GameTileVfx:{module.GameTileVfx} Fps:{module.Fps}"
            + $" MaxWhizzBangsPerFrame:{module.MaxWhizzBangsPerFrame} GameLowPolyWaves:{module.GameLowPolyWaves}"
            + $" TargetDPI:{module.TargetDPI}]");
}
