/*
 * Gathers the settings that decide how notes are graded, scored and drawn during a play, so that
 * the code for notes can ask one object instead of combining device settings, feature flags, game
 * config and game setup itself. Some answers are fixed in the constructor, such as the look of
 * ribbons, while others are worked out at each read and so follow a changed setting. The grading
 * type follows a developer setting through a listener, which is registered in the constructor and
 * removed in OnDiDestroyed.
 */
namespace Kestrine.Play.Notes;

public enum InteractionGradingType { Normal, AllFlawless }

/// <summary>Settings for how this play's notes behave and look.</summary>
public sealed class GameInteractionData : iPlayerPrefChangedListener<bool>, IDiDestroyedHandler
{
    readonly DeviceSettings deviceSettings;
    readonly FeatureFlags featureFlags;
    readonly GameConfig gameConfig;
    readonly GameSetup gameSetup;
    readonly RhythmGameTrackSkinProvider trackSkinProvider;
    /// <summary>
    /// Null until GetTotaliserEventTileColor is first called, then kept for the life of this
    /// object.
    /// </summary>
    Color? totaliserEventTileColor;

    public GameInteractionData(DeviceSettings deviceSettings, FeatureFlags featureFlags, GameConfig gameConfig, GameSetup gameSetup,
        RhythmGameTrackSkinProvider trackSkinProvider, KestrineFeatureScaling featureScaling, IDiDestroyer destroyer)
    {
        this.deviceSettings = deviceSettings;
        this.featureFlags = featureFlags;
        this.gameConfig = gameConfig;
        this.gameSetup = gameSetup;
        this.trackSkinProvider = trackSkinProvider;
        destroyer.AddDestroyable(this);
        // The immediate call goes to PlayerPrefChanged and gives GradingType its first value. The
        // check of IsBeingWritten must come after it, or the setting's value would overwrite
        // AllFlawless.
        deviceSettings.Developer.DebugSettings_RhythmGameAllFlawless.AddListener(this, fireImmediately: true);
        if (gameSetup.IsBeingWritten) GradingType = InteractionGradingType.AllFlawless;
        UseBasicSwitchHoldVisuals = featureScaling.UseBasicSwitchHoldVisuals;
        IsDeluxeMode = gameSetup.BeatMap.GetBeatmapType() == BeatmapVariantType.Promode;
        CurrentInteractionSet = IsDeluxeMode
            ? gameConfig.GameplayAssets.deluxeInteractions : gameConfig.GameplayAssets.standardInteractions;
    }

    /// <summary>
    /// Written by the constructor, by OverrideInteractionGradingType and by each change of the
    /// developer setting. The last write wins.
    /// </summary>
    public InteractionGradingType GradingType { get; private set; }
    /// <summary>
    /// The constructor chooses CurrentInteractionSet from this once, but the gold rim, the gold
    /// skin and GetKindsToPrepare read it again at each call.
    /// </summary>
    public bool IsDeluxeMode { get; set; }
    public RhythmGameInteractionPrefabSet? CurrentInteractionSet { get; set; }

    /// <summary>
    /// Null outside deluxe mode. The two patterns below don't match null, so both properties are
    /// then false whatever the config says.
    /// </summary>
    DeluxeModeVisualSettings? DeluxeVisuals => IsDeluxeMode ? gameConfig.TopOfFunnelConfig.DeluxeModeVisualSettings : null;
    public bool UseDeluxeInteractionGoldRim => DeluxeVisuals is { DeluxeModeSwitchHoldsHaveGoldRim: true };
    public bool UseDeluxeGoldSkin => DeluxeVisuals is { DeluxeModeGoldSkinEnabled: true };
    /// <summary>
    /// Returns the kinds of notes whose prefabs are loaded. Some of them may not occur in the chart, but chart authors can turn one kind
    /// into another.
    /// </summary>
    public IEnumerable<GameInteractionType> GetKindsToPrepare(List<Interaction> notes) => Enum.GetValues<GameInteractionType>()
        .Where(kind => IsDeluxeMode || kind < GameInteractionType.SwitchHold || notes.Exists(note => note.Info.InteractionType == kind));

    /// <summary>
    /// Also false if the play has no event, since null doesn't match the type.
    /// </summary>
    public bool IsTotaliserEventSong => gameSetup.AssociatedLiveOpsEvent is LiveOpsTotaliserEventTemplate;
    public bool AllFlawless => false;
    public bool SlowPlayback => false;
    public bool FastPlayback => false;

    public SwitchHoldLaneClampType SwitchHoldLaneClampType => deviceSettings.Developer.DebugSettings_SwitchHoldLaneClampType.Value;
    public float DisplaySwitchHoldIntermediateBeatCountMultiplier =>
        deviceSettings.Developer.DebugSettings_SwitchHoldIntermediateBeatCountMultiplier.Value;
    public float TapBelowLenientScoringSizeOffset => gameConfig.TopOfFunnelConfig.TapBelowLenientScoringSizeOffset;
    /// <summary>
    /// Whether ribbons have their simple look. This can't change during a play, since the ribbons' visuals are created for one of the two
    /// looks.
    /// </summary>
    public bool UseBasicSwitchHoldVisuals { get; }
    public bool DisplayCheckpointSpriteOnHolds => deviceSettings.Developer.DisplayCheckpointSpriteOnHolds.Value;
    public bool TriggerHapticOnHoldStart => deviceSettings.Developer.DebugSettings_TriggerHapticOnHoldStart.Value;

    // Bug fixes that are enabled by feature flags. Developers can disable some of them on their device. FeatureFlags.xml enables all except
    // HoldSwipesAlwaysPerfectPlus, EnableSingleTouchCanClaimAdjacentInteraction and LogTapBelowBug.

    public bool HoldScoreFix => featureFlags.HoldScoreFix;
    /// <summary>
    /// The developer setting can only switch the fix off: with the flag on and the setting on, the
    /// result is false; with the flag off, the setting makes no difference.
    /// </summary>
    public bool HoldScoreLenientEndFix =>
        featureFlags.HoldScoreLenientEndFix && !deviceSettings.Developer.Debug_HoldScoreLenientEndFixForceDisable.Value;
    public bool HoldScoreOnlyTickWhenTouchingFix => featureFlags.HoldScoreOnlyTickWhenTouchingFix;
    public bool HoldScoreGiveAllAtEndFix => featureFlags.HoldScoreGiveAllAtEndFix;
    public bool HoldScoreDisregardExpiredPointsOnTouch => featureFlags.HoldScoreDisregardExpiredPointsOnTouch;
    /// <summary>
    /// This setting has the opposite sense to the ForceDisable ones: both it and the flag must be
    /// true.
    /// </summary>
    public bool HoldSwipeBugFix => featureFlags.HoldSwipeBugFix && deviceSettings.Developer.DebugSettings_HoldSwipeBugFixEnabled.Value;
    public bool HoldSwipesAlwaysPerfectPlus =>
        featureFlags.HoldSwipesAlwaysPerfectPlus && deviceSettings.Developer.DebugSettings_HoldSwipesAreAlwaysPerfectEnabled.Value;
    public bool EnableSingleTouchCanClaimAdjacentInteraction =>
        featureFlags.EnableSingleTouchCanClaimAdjacentInteraction
            && !deviceSettings.Developer.Debug_SingleTouchMultiClaimBugFixForceDisable.Value;
    public bool ApplyTouchTimestampOffsets =>
        featureFlags.ApplyTouchTimestampOffsets && !deviceSettings.Developer.Debug_TouchTimestampOffsetBugFixForceDisable.Value;
    public bool EnableTapBelowFix => featureFlags.EnableTapBelowFix && !deviceSettings.Developer.Debug_TapBelowBugFixForceDisable.Value;
    public bool LogTapBelowBug => featureFlags.LogTapBelowBug;
    /// <summary>
    /// True for logging alone as well, so the logic still runs for the log if EnableTapBelowFix is
    /// disabled on the device.
    /// </summary>
    public bool EnableTapBelowLogic => EnableTapBelowFix || LogTapBelowBug;

    /// <summary>
    /// Lasts only until the developer setting next changes, since PlayerPrefChanged then replaces
    /// the type.
    /// </summary>
    public void OverrideInteractionGradingType(InteractionGradingType type) => GradingType = type;

    public void RefreshWwisePlaybackSpeed() { }

    public void PlayerPrefChanged(PlayerPrefKeyItem<bool> item) =>
        GradingType = item.Value ? InteractionGradingType.AllFlawless : InteractionGradingType.Normal;

    /// <summary>
    /// Undoes the AddListener of the constructor, so that later changes of the setting no longer
    /// reach this object.
    /// </summary>
    public void OnDiDestroyed() => deviceSettings.Developer.DebugSettings_RhythmGameAllFlawless.RemoveListener(this);

    /// <summary>The song's colour for checkpoints.</summary>
    public Color CheckpointColor => gameSetup.BeatMap?.Song.GetCheckpointOutlineColor() ?? Color.White;

    /// <summary>Returns the colour of the rim that marks a note with a checkpoint star or an event tile.</summary>
    public Color GetRimColor(Interaction interaction)
    {
        // The event tile's colour takes precedence, even if the skin has a colour of its own.
        if (interaction.IsTotaliserEventTile) return GetTotaliserEventTileColor();
        // A missing skin and a skin whose colour is 0 are treated alike: both lead to
        // CheckpointColor.
        var skinColour = trackSkinProvider.Skin?.vfxColor ?? 0;
        return skinColour != 0 ? ColourUtils.ToColour(skinColour) : CheckpointColor;
    }

    /// <summary>
    /// The cast gives null for a missing event or one of another type, and the song's checkpoint
    /// colour is used instead. Whichever colour is found first is kept, so a later change of event
    /// or song has no effect here.
    /// </summary>
    public Color GetTotaliserEventTileColor() => totaliserEventTileColor ??=
        (gameSetup.AssociatedLiveOpsEvent as LiveOpsTotaliserEventTemplate)?.GetTileRimColour(gameConfig) ?? CheckpointColor;
}
