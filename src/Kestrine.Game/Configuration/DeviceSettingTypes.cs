namespace Kestrine.Game.Configuration;

// These enums are stored as numbers, so their values mustn't change.

/// <summary>A combination of two flags: visuals disabled, and processing disabled.</summary>
[Flags]
public enum TweakState { FULLY_ACTIVE = 0, VISUALS_DISABLED = 1, PROCESSING_DISABLED = 2 }

public enum ForceCompressOption { None, ForceNoCompression, ForceNormalQualityCompression, ForceHighQualityCompression }

public enum LocTextOverrideType { NoOverride, ShowLocalisationId, MaxTextDynamic, MaxTextFixed }

public enum LocShowBoxSetting { DontShow, ShowAll, ShowOverflowing }

public enum SoftFailOverride { NoOverride, ForceOn, ForceOff }

public enum WhizzbangLevelOverrideType { High, Low, Off, NoOverride }

public enum BoolOverrideType { NoOverride, False, True }

public enum TextureQualityOverrideType { FullRes = 0, HalfRes = 1, QuarterRes = 2, EighthRes = 3, NoOverride = 30 }

public enum AnisotropicFilteringOverrideType { Disabled = 0, PerTexture = 1, ForceOn = 2, NoOverride = 30 }

public enum AntiAliasingOverrideType { Disabled = 0, MultiSampling2x = 2, MultiSampling4x = 4, MultiSampling8x = 8, NoOverride = 64 }

public enum VSyncOverrideType { NoVSync = 0, EveryVBlank = 1, EverySecondVBlank = 2, NoOverride = 30 }

public enum InteractionPoolingType { PoolAndSetupWhenVisible, SetupAllInteractionsAtStartup }

public enum NewsViewerType { Default, DraftViewer, FutureViewer }

/// <summary>Whether a finger that holds a switch hold may leave the track sideways.</summary>
public enum SwitchHoldLaneClampType { LockedToTrack, Free }
