namespace Kestrine.Game.Configuration;

/// <summary>The graphics features that this device is fast enough for. Without a quality level, the defaults here are used.</summary>
public sealed partial class KestrineFeatureScaling
{
    /// <summary>Frames per second. If the menus' frame rate isn't higher than this, a phone's refresh rate isn't adapted to it.</summary>
    const int SlowMenus = 45;

    /// <summary>The settings in use, with the developers' overrides. Null until the first <see cref="Apply"/>.</summary>
    public KestrineScalingModuleTemplate? Module { get; set; }
    /// <summary>The settings in use. Until the first <see cref="Apply"/>, the quality level's own settings.</summary>
    public KestrineScalingModuleTemplate? ScalingTemplate => Module ?? defaultKestrineScaling;

    public KestrineScalingModuleTemplate? GetTemplate() => ScalingTemplate;

    public bool UseBasicSwitchHoldVisuals => Module?.switchHoldScaling is not { basicSwitchHolds: false }
        || Stored.DebugSettings_OverrideShowSwitchHoldBasicVisuals.Value;
    public Scaling_WhizzbangLevel WhizzbangLevel => ScalingTemplate?.WhizzBangs ?? Scaling_WhizzbangLevel.High;
    public bool WhizzbangsEnabled => WhizzbangLevel != Scaling_WhizzbangLevel.Off;
    public int MaxWhizzBangsPerFrame => ScalingTemplate is { MaxWhizzBangsPerFrame: > 0 and var most } ? most : 50;
    public bool UIFeedbackAnimationsEnabled => ScalingTemplate?.uiFeedbackAnimations ?? true;
    /// <summary>Whether notes have visual effects.</summary>
    public bool GameTileVFXActive => ScalingTemplate?.GameTileVfx ?? true;
    public bool GameTrackVFXActive => ScalingTemplate?.GameTrackVfx ?? true;
    public bool GameTrackEqualizersActive => ScalingTemplate?.GameTrackEq ?? true;
    public bool GameHUDEqualizersActive => ScalingTemplate?.GameHudEq ?? true;
    public bool AnyGameEqualizersActive => GameTrackEqualizersActive || GameHUDEqualizersActive;
    public bool GameLowPolyWavesEnabled => ScalingTemplate?.GameLowPolyWaves ?? true;
    public bool LiquidGradientEnabled => ScalingTemplate?.liquidGradient ?? true;
    /// <summary>Whether the device's fonts are used for characters that the game's fonts lack.</summary>
    public bool EnableFontFallbacks => Module?.FallbackFonts ?? false;
    public bool CanUiBlur => ScalingTemplate?.uiBlur ?? true;
    /// <summary>The share of an equaliser's bars that is drawn.</summary>
    public float EqualiserSimplification => ScalingTemplate?.EqualiserSimplification ?? 1;
    /// <summary>The factor by which the width and height of videos are multiplied.</summary>
    public float TextureQualityScale => Enum.IsDefined(TextureQuality) ? 1f / (1 << (int)TextureQuality) : 1;
    public Scaling_TextureQuality TextureQuality => ScalingTemplate?.TextureQuality ?? Scaling_TextureQuality.FullRes;
    public Scaling_AnisotropicTextures AnisotropicTextures => ScalingTemplate?.AnisotropicTextures ?? Scaling_AnisotropicTextures.Disabled;
    public Scaling_AntiAliasing AntiAliasing => ScalingTemplate?.AntiAliasing ?? Scaling_AntiAliasing.Disabled;
    public Scaling_Vsync VSync => ScalingTemplate?.VSync ?? Scaling_Vsync.NoVSync;
    public int ScalingFPS => ScalingTemplate?.Fps ?? 60;
    public float MinimumFrameTime => ScalingTemplate?.MinimumFrameTime ?? 0;
    /// <summary>Always 1: touches are measured on the window, whatever the render resolution is.</summary>
    public float ScreenScalingAmount => 1;

    /// <summary>Whether a phone's refresh rate is adapted to the frame rate.</summary>
    bool SetsNativeRefreshRate => ScalingTemplate is { setAnroidNativeRefreshRate: true };

    /// <summary>Sets the frame rates of the menus, which may be drawn less often than a song.</summary>
    public void SetMenuFrameRates()
    {
        if (ScalingTemplate is { MenuFps: > 0 } menus)
            SetFrameRates(menus.MenuFps, menus.MenuVSync, SetsNativeRefreshRate && menus.MenuFps > SlowMenus);
        else SetRhythmGameFrameRates();
    }

    public void SetRhythmGameFrameRates() => SetFrameRates(ScalingFPS, VSync, SetsNativeRefreshRate);

    static void SetFrameRates(int rate, Scaling_Vsync vsync, bool callNativeRefreshRate)
    {
        Time.VSync = (int)vsync;
        DeviceScreenRefreshRate.SetTargetRefreshRate(rate, callNativeRefreshRate);
    }
}
