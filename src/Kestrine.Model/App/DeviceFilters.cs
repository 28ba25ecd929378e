/*
 * Describes how the game adapts to the device it runs on. KestrineScalingModuleTemplate sets frame
 * rates, rendering quality and effects, ScalingGroupToLevel names the level for a group, and
 * StringDeviceFilter ties a string to the devices it is for. The remaining records support texture
 * rendering, marketing recordings and A/B groups.
 */
using Kestrine.Model.Scaling;

namespace Kestrine.Model.App;

/// <summary>
/// The number of each member is how many vertical blanks a frame waits for. On a 60 Hz display
/// EveryVBlank allows 60 frames a second and EverySecondVBlank 30.
/// </summary>
public enum Scaling_Vsync { NoVSync, EveryVBlank, EverySecondVBlank }

public enum Scaling_AnisotropicTextures { Disabled, PerTexture, ForceOn }

/// <summary>
/// The values are the sample counts themselves, so they must not be renumbered in sequence.
/// </summary>
public enum Scaling_AntiAliasing { Disabled = 0, MultiSampling2x = 2, MultiSampling4x = 4, MultiSampling8x = 8 }

/// <summary>
/// Each step halves width and height: QuarterRes, with value 2, turns a texture 2048 pixels wide
/// into one of 512, with a sixteenth of the pixels.
/// </summary>
public enum Scaling_TextureQuality { FullRes, HalfRes, QuarterRes, EighthRes }

/// <summary>
/// High is zero, so a module that doesn't set WhizzBangs gets High, and a larger number means fewer
/// effects.
/// </summary>
public enum Scaling_WhizzbangLevel { High, Low, Off }

[Kind(102)]
public partial class KestrineScalingModuleTemplate : ScalingModule
{
    [F(1)] public Scaling_WhizzbangLevel WhizzBangs;
    [F(2)] public bool GameTrackEq;
    [F(3)] public bool GameHudEq;
    [F(4)] public bool GameTrackVfx;
    [F(5)] public bool GameTileVfx;
    [F(8)] public int Fps;
    /// <summary>The most effects that can begin in one frame; 0 means the default, 50.</summary>
    [F(9)] public int MaxWhizzBangsPerFrame;
    [F(10)] public bool GameLowPolyWaves;
    [F(12)] public float TargetDPI;
    [F(13)] public Scaling_TextureQuality TextureQuality;
    [F(14)] public Scaling_AntiAliasing AntiAliasing;
    [F(15)] public Scaling_AnisotropicTextures AnisotropicTextures;
    [F(16)] public Scaling_Vsync VSync;
    /// <summary>
    /// Starts as true, as do uiBlur, uiFeedbackAnimations and liquidGradient, whereas a bool
    /// without an initialiser starts as false.
    /// </summary>
    [F(17)] public bool setAnroidNativeRefreshRate = true;
    [F(18)] public bool FallbackFonts;
    /// <summary>
    /// Menus have their own rate and their own MenuVSync, apart from Fps and VSync.
    /// </summary>
    [F(19)] public int MenuFps;
    [F(20)] public Scaling_Vsync MenuVSync;
    [F(21)] public bool uiBlur = true;
    [F(22)] public bool uiFeedbackAnimations = true;
    [F(23)] public SwitchHoldScalingTemplate? switchHoldScaling;
    [F(24)] public bool liquidGradient = true;
    /// <summary>The share of an equaliser's bars that is drawn, from 0 to 1; 0 means all.</summary>
    [F(25)] public float EqualiserSimplification;
    [F(26)] public float MinimumFrameTime;
}

[Record]
public partial class StringDeviceFilter : TesselItem
{
    [F(1)] public string value;
    [F(2)] public DeviceFilter? filter;
}

[Record]
public partial class TextureRenderingSystemSettings : TesselItem
{
    [F(1, Repeated), Unread] public List<DeviceFilter> TextureRenderingEnabled;
    [F(2)] public partial ScalingLevel? HighQualityScalingLevel { get; set; }
    [F(3), Unread] public partial TimeSpan SavedTextureLifespan { get; set; }
    [F(4), Unread] public int MaxSavedTextureFilesize;
    [F(5), Unread] public int MaxSavedTextureDirectorySize;
    [F(6), Unread] public int SavedTextureVersion;
}

[Record]
public partial class MarketingAutoRunner : TesselItem
{
    [F(1), Unread] public float LanguageChangeRestartGame;
    [F(2), Unread] public float SongChange;
    [F(3), Unread] public float BeforeSongStart;
    [F(4)] public float SongIntro;
    [F(5)] public float ResultsScreen;
    [F(6), Unread] public float EndOfRecording;
    [F(7), Unread] public float HomeScreenWait;
    [F(8)] public string UserName;
    [F(9), Unread] public partial VantorAsset? MarketingPrefab { get; set; }
    [F(10), Unread] public int FpsOverride;
    [F(11)] public partial MarketingDevices[] MarketingDevices { get; set; }
    [F(12)] public partial RequirementTemplate? AppStartUpTypeIsNotMarketing { get; set; }
}

[Record]
public partial class MarketingDevices : TesselItem
{
    [F(1, Always)] public string id;
    [F(2, Always)] public int width;
    [F(3, Always)] public int height;
}

[Record]
public partial class ABGroupsTemplate : TesselItem
{
    [F(1)] public string description;
    [F(2)] public List<string> abGroups;
}

[Record]
public partial class ScalingGroupToLevel : TesselItem
{
    /// <summary>
    /// Config.scalingLevelABTestingOverrides is made of these pairs. Either half can be null, so
    /// check both before applying one.
    /// </summary>
    [F(1)] public partial ScalingGroup? group { get; set; }
    [F(2)] public partial ScalingLevel? level { get; set; }
}
