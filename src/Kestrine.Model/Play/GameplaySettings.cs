namespace Kestrine.Model.Play;

/// <summary>Settings of plays: timing, failures, and continuing after them.</summary>
[Record]
public partial class Gameplay : TesselItem
{
    [F(26)] public float FlickThresholdInches = 0.15f;
    /// <summary>The number of seconds by which the song is rewound after a pause.</summary>
    [F(27)] public float RewindTimeWhenResuming;
    [F(29)] public float timeSyncForceSecAtOffsetSeconds = 0.2f;
    [F(30)] public float timeSyncBehindCatchUpSpeed = 2;
    [F(31)] public float timeSyncAheadCatchUpSpeed = 0.2f;
    [F(33)] public partial BeatmapVisualImpactTemplate[] defaultDovuvediPriorities { get; set; }
    /// <summary>
    /// The smallest height of a note's touch area, as a multiple of the note's own height; 0 means the default, 2. Applies only if the
    /// player has chosen larger touch areas in the settings.
    /// </summary>
    [F(34)] public float GenerousTapAreaDefaultSizeMultiplier;
    [F(36)] public bool useScreenSpaceUI;
    [F(37)] public bool validationEnabled;
    /// <summary>Whether haptic feedback is on by default. With Any, the device decides.</summary>
    [F(38)] public YesNoAny defaultHapticFeedbackOn;
    /// <summary>Seconds from the failure until the screen for continuing appears.</summary>
    [F(39)] public float failDelayBeforeShowingContinueScreen;
    [F(40)] public InteractionFeedbackTemplate? defaultInteractionFeedback;
    [F(41)] public partial RhythmGameVisualTemplate? rhythmGameVisuals { get; set; }
    [F(42)] public bool timeSyncUseSmoothDeltaTime;
    /// <summary>Whether the song continues after a missed note.</summary>
    [F(43)] public bool softFailEnabled;
    [F(44)] public partial BeatmapOverrideTemplate? activeBeatmapOverride { get; set; }
}

[Record]
public partial class GameplayAssets : TesselItem
{
    [F(38), Unread] public partial VantorAsset? InteractionStarVisual { get; set; }
    [F(39)] public partial VantorAsset? MissInteractionVisual { get; set; }
    [F(41), Unread] public partial VantorAsset? ShadersUsedInGame { get; set; }
    [F(42, Created)] public GameplayVisuals BendyInteractionVisuals;
    [F(43)] public partial VantorAsset? RhythmGameMaterialProvider { get; set; }
    [F(44)] public partial VantorAsset? GameCamera { get; set; }
    [F(45)] public partial VantorAsset? BlankScene { get; set; }
    [F(46), Unread] public partial VantorAsset? RhythmGameMeshProvider { get; set; }
    [F(47), Unread] public partial VantorAsset? ProModeShaders_HighQuality { get; set; }
    [F(48), Unread] public partial VantorAsset? ProModeShaders_LowQuality { get; set; }
    [F(49)] public partial RhythmGameInteractionPrefabSet? standardInteractions { get; set; }
    [F(50)] public partial RhythmGameInteractionPrefabSet? deluxeInteractions { get; set; }
}

[Record]
public partial class GameplayVisuals : TesselItem
{
    [F(1)] public partial VantorAsset? TapInteraction { get; set; }
    [F(2)] public partial VantorAsset? HoldInteraction { get; set; }
    [F(3)] public partial VantorAsset? FlickInteraction { get; set; }
    [F(4)] public partial VantorAsset? HoldFlickInteraction { get; set; }
    [F(5)] public partial VantorAsset? SwitchHoldInteraction { get; set; }
    [F(6)] public partial VantorAsset? SwitchHoldFlickInteraction { get; set; }
}

[Record]
public partial class GameModeTemplates : TesselItem
{
    [F(10)] public partial VantorAsset? GameModeAsset { get; set; }
    [F(13)] public partial VantorAsset? TrackAccuracyView { get; set; }
    [F(14)] public partial VantorAsset? TrackEqualizer { get; set; }
    [F(15)] public partial VantorAsset? TrackBeatLineView { get; set; }
    [F(16)] public partial VantorAsset? TrackDropShadow { get; set; }
    [F(17)] public partial VantorAsset? TrackAlbumArt { get; set; }
    [F(18)] public partial VantorAsset? TrackVFX { get; set; }
    [F(19)] public partial VantorAsset? TrackViewBendy { get; set; }
    [F(20)] public CheckpointSizeTemplate[] CheckpointSizes;
}
