using Vantor.Animation;

namespace Kestrine.Play.Notes.Visuals;

// The common behaviour of notes that are drawn on the track: their position, how they appear, light up and fade, their glow and their
// effects.
public partial class InteractionVisual
{
    static readonly int TintColorID = Shader.Property("_TintColor");

    [Inject(Optional = true)] protected readonly RhythmGameMaterialProvider? rhythmGameMaterialProvider = null;

    /// <summary>How high the glow lies above the track, as a multiple of the tile's thickness.</summary>
    [Authored] protected float hazeHeightScale = 1.1f;
    /// <summary>How high the outline lies above the track, as a multiple of the tile's thickness.</summary>
    [Authored] protected float outlineHeightScale = 0.9f;
    /// <summary>How high the effects are above the track, as a multiple of the tile's thickness.</summary>
    [Authored] float vfxHeightScale = 1.1f;
    /// <summary>The parent of the note's effects.</summary>
    [Authored] SceneObject? perfectVFXRoot = null;
    [Authored] VisualIntensityVFX? visualIntensityVFX = null;
    [Authored] InteractionBendyDebugVisuals? debugVisuals = null;

    /// <summary>
    /// How many seconds before its perfect time the note was touched and stopped. Null while the note moves with the song.
    /// </summary>
    protected double? takenBeforePerfect;
    double holdStartOffsetFromStart;
    /// <summary>The touched point's distance from the perfect line, in seconds of a note's movement. Negative above the line.</summary>
    double heldTouchOffset;
    float alpha = 1, alphaLeftByRules = 1, alphaMultipler = 1;
    bool hasFaded, placedOnTrack;

    /// <summary>The part of the visual that changes when the note is hit or missed. Null for visuals that draw nothing.</summary>
    protected virtual INoteLook? Look => null;
    /// <summary>The arrow of notes that end in a swipe. It may still be flying when the note has faded.</summary>
    protected virtual FlickArrow? Arrow => null;

    /// <summary>The note's own alpha. The play's mutators and AlphaMultiplier can reduce the visible alpha further.</summary>
    public float Alpha
    {
        get => alpha;
        set
        {
            alpha = value;
            RefreshAlpha();
        }
    }

    protected float AlphaMultiplier
    {
        get => alphaMultipler;
        set
        {
            alphaMultipler = value;
            RefreshAlpha();
            RefreshGlowColor();
        }
    }

    /// <summary>Whether the note has effects. Checkpoints have none, since the effects would outshine their stars.</summary>
    protected virtual bool HasVFX => Interaction is { IsCheckpoint: false } && deviceSettings.Developer.DebugSettings_TileVfx.Value;
    protected bool ShowsHits => deviceSettings.Developer.DebugSettings_TileHitAnimation.Value;

    protected float LaneWidth => trackSplineBeatmapData!.LaneWidth;
    /// <summary>The note's speed along the track, in world units per second.</summary>
    protected float Speed => Interaction!.Info.VisualSizeInformation.TrackSplineDistancePerSecondWorldUnits;

    // Position

    double? HeldOffset => takenBeforePerfect != null && Interaction!.SnapStartToPerfect ? 0 : takenBeforePerfect;

    /// <summary>
    /// How many seconds before its perfect time the note was touched. It is 0 if the note hasn't been touched, or if the touch was exact
    /// enough to count as exactly in time.
    /// </summary>
    public double HoldStartOffsetFromStart => Interaction is { SnapStartToPerfect: false } ? holdStartOffsetFromStart : 0;
    /// <summary>The position of the note's start in the middle of its lane. Null before the note's first frame.</summary>
    public Vector3? WorldPositionForStartAccuracyFeedback => placedOnTrack ? Object.Position : null;

    /// <summary>Returns the position of the note's start as a progress along the track.</summary>
    public virtual float GetInteractionPerfectLineSplineProgress(double songTime) => HeldOffset is { } offset
        ? Interaction!.GetSplineProgressForTime(0, offset)
        : Interaction!.GetSplineProgressForTime(songTime, Interaction.Info.StartExecuteTime);

    /// <summary>
    /// Returns the position of a ribbon's start as a progress along the track. Ribbons aren't stopped by a touch: they move on until their
    /// end has reached the perfect line.
    /// </summary>
    protected float GetRibbonProgress(double songTime) =>
        Interaction!.GetSplineProgressForTime(Math.Min(songTime, Interaction.Info.EndExecuteTime), Interaction.Info.StartExecuteTime);

    /// <summary>
    /// Returns the time at which the visible body of a hold ends: its own end time, or earlier if the next note is too near.
    /// </summary>
    protected double GetHoldVisibleEndTime(double songTime) =>
        GetVisualEndTime(songTime) + Math.Min(0, Interaction!.Info.SquaredBorderWithNextBeatOnLane - Interaction.Info.EndExecuteTime);

    /// <summary>
    /// While the note is held at the place where it was touched, returns the due time of the notes that now pass this place. Returns null
    /// while the note moves with the song.
    /// </summary>
    double? GetHeldTime(double songTime) => songTime + HeldOffset;

    /// <summary>Stops the note's start where the finger has touched it. From now on, only the note's far end approaches.</summary>
    protected void Hold(double songTime, double touchOffset)
    {
        holdStartOffsetFromStart = Interaction!.TimeForPerfect - songTime;
        takenBeforePerfect = holdStartOffsetFromStart;
        heldTouchOffset = touchOffset;
    }

    protected double GetHeldEndTime(double songTime) =>
        takenBeforePerfect == null
            ? Interaction!.Info.EndExecuteTime : Math.Max(Interaction!.Info.EndExecuteTime, songTime - heldTouchOffset);

    void PlaceOnTrack(double songTime)
    {
        var progress = GetInteractionPerfectLineSplineProgress(songTime);
        trackSplineData!.PositionAndOrientTransformOnSpline(
            progress, trackSplineBeatmapData!.GetLaneCenterOffset(Interaction!.Info.FirstLaneIndex), 0, Object);
        placedOnTrack = true;
        var left = GetAlphaAtSplineProgress(progress);
        if (left == alphaLeftByRules) return;
        alphaLeftByRules = left;
        RefreshAlpha();
    }

    /// <summary>The length of the part of a hold's body that lies before the note's start, towards the player.</summary>
    protected float LengthBeforeStart =>
        Speed * (float)(Interaction!.Info.StartExecuteTime - Interaction.Info.VisualSizeInformation.VisualStartTimeInSeconds);

    /// <summary>Returns the length of the part of a hold's body that still has to be held.</summary>
    protected float GetLengthLeft(double songTime, double endTime) =>
        Speed * (float)Math.Max(endTime - (GetHeldTime(songTime) ?? songTime), 0);

    /// <summary>Returns the screen position of the star or event tile that a hold carries. It moves along the hold with the song.</summary>
    protected Vector3 GetCollectablePositionAlong(double songTime)
    {
        var info = Interaction!.Info;
        var start = Interaction.GetSplineProgressForTime(songTime, GetVisibleStartTime(songTime)) + InteractionSpacingSplineProgress;
        var end = Interaction.GetSplineProgressForTime(songTime, GetVisibleEndTime(songTime)) - InteractionSpacingSplineProgress;
        var length = info.EndExecuteTime - info.StartExecuteTime;
        var passed = length > 0 ? (songTime - info.StartExecuteTime) / length : 1;
        return GetScreenPosition(float.Lerp(start, end, (float)Math.Clamp(passed, 0, 1)));
    }

    // Animations

    /// <summary>Shows the note at the far end of the track. Called when its parts are set up.</summary>
    protected void Appear()
    {
        takenBeforePerfect = null;
        holdStartOffsetFromStart = 0;
        hasFaded = false;
        placedOnTrack = false;
        animationState = AnimationState.None;
        timeBasedTweener.Reset();
        Tweens.KillAll(this);
        Alpha = 1;
        foreach (var extra in interactionVisualExtras) extra.Initialise();
        ShowHaze(HasVFX);
        SetDebugVisualsEnabled(deviceSettings.Developer.DebugSettings_ShowInteractionTapArea.Value);
        AddActiveLifeCycleChangeListeners();
    }

    /// <param name="lightsTile">Whether the tile itself lights up, in addition to the parts around it.</param>
    protected void Flash(bool lightsTile = true)
    {
        collectableVisual?.InteractionInputStart();
        ShowHaze(false);
        Look?.Flash(lightsTile);
        foreach (var extra in interactionVisualExtras) extra.DoHitAnimation();
    }

    /// <summary>Shows that a ribbon was touched. Other holds stop at the finger, but ribbons move on below it.</summary>
    protected void ShowRibbonTaken(double songTime)
    {
        holdStartOffsetFromStart = Interaction!.TimeForPerfect - songTime;
        if (ShowsHits) Flash();
        else collectableVisual?.InteractionInputStart();
        RefreshVFXEnabled();
    }

    protected void FadeAway(double songTime)
    {
        if (ShowsHits) StartFading(songTime);
        else MarkComplete();
    }

    public virtual void SoftFail(double songTime)
    {
        if (Look == null) return;
        ShowHaze(false);
        Look.ShowMissed(rhythmGameAsset.InteractionMissedColor);
        foreach (var extra in interactionVisualExtras) extra.DoSoftFailAnimation();
        StartFading(songTime);
    }

    /// <summary>
    /// Makes a note blink if missing it has ended the song. The animation doesn't depend on the song's time, since the song is stopped.
    /// </summary>
    public virtual void HighlightMissed()
    {
        if (Look == null) return;
        ShowHaze(false);
        Look.ShowMissed(rhythmGameAsset.InteractionMissedColor);
        foreach (var extra in interactionVisualExtras) extra.HighlightMissed();
        Tweens.To(() => Alpha, value => Alpha = value, 0.2f, 0.2f).SetEase(Ease.InOutQuad).SetLoops(12, LoopMode.Yoyo).SetOwner(this);
    }

    protected void StartFading(double songTime)
    {
        animationState = AnimationState.FadingOut;
        timeBasedTweener.Tween(songTime, tapFeedbackData.FadeOutTime, tapFeedbackData.FadeOutEase, TimeBasedTweener.eTimeType.SuppliedTime);
    }

    void RefreshAlpha()
    {
        var visible = alpha * alphaLeftByRules * alphaMultipler;
        if (Look is { } look) look.Alpha = visible;
        if (collectableVisual != null) collectableVisual.Alpha = visible;
    }

    // Glow and effects

    protected virtual void ShowHaze(bool visible) { }
    protected virtual void RefreshGlowColor() { }

    protected Color GlowColor =>
        (Interaction is { IsTotaliserEventTile: true } ? gameInteractionData.GetTotaliserEventTileColor() : gameStreakColors.glowColor)
        .WithAlpha(glowIntensity * alphaMultipler);

    /// <summary>Sets the colour of a glow. Glows of the same kind share a material, so the colour changes for all of them.</summary>
    protected void TintHaze(RhythmGameMeshElement? haze)
    {
        if (haze && haze.MeshRenderer.SharedMaterial is { } material) material.Properties.Set(TintColorID, GlowColor);
    }

    protected Material? GetMaterial(RhythmGameMaterialType type) =>
        rhythmGameMaterialProvider ? rhythmGameMaterialProvider.GetMaterial(type) : null;

    protected Material? HazeMaterial => Interaction is { IsTotaliserEventTile: true } && rhythmGameMaterialProvider
        ? rhythmGameMaterialProvider.GetHazeMaterialForTotaliserEvent() : GetMaterial(RhythmGameMaterialType.InteractionBendyHaze);

    protected Material? ArrowHazeMaterial => Interaction is { IsTotaliserEventTile: true } && rhythmGameMaterialProvider
        ? rhythmGameMaterialProvider.GetHazeMaterialForTotaliserEventArrow() : GetMaterial(RhythmGameMaterialType.InteractionArrowHaze);

    /// <summary>
    /// Creates a glow around a tile. It extends as far beyond the tile's ends as beyond its sides, even if the tile is very short.
    /// </summary>
    protected void LayAround(RhythmGameMeshElement? haze, RhythmGameMeshElement tile, float upOffset)
    {
        var width = Interaction!.VisualWidth;
        if (haze) haze.CreateMesh(width, Interaction.VisualHeight + 2 * haze.GetReachBeyond(tile, width), upOffset);
    }

    protected void InitialiseEffects(float scale)
    {
        if (visualIntensityVFX) visualIntensityVFX.SetTransformScale(scale);
        foreach (var extra in interactionVisualExtras) extra.SetTransformScale(scale);
    }

    protected void PlaceEffects(float tileHeight)
    {
        perfectVFXRoot.SetLocalY(tileHeight * vfxHeightScale);
        if (visualIntensityVFX)
            visualIntensityVFX.ColorOverride = Interaction is { IsTotaliserEventTile: true }
                ? gameInteractionData.GetTotaliserEventTileColor() : null;
    }

    /// <summary>Shows or hides the effects, depending on the device's performance level, the settings and the developer options.</summary>
    protected void RefreshVFXEnabled()
    {
        var affordable = HasVFX && featureScaling.GameTileVFXActive;
        var visible = affordable && rhythmGameTweakables.IsTweakableVisualsEnabled(RhythmGameTweakables.Tweakable.VFX);
        var processing = affordable && rhythmGameTweakables.IsTweakableProcessingEnabled(RhythmGameTweakables.Tweakable.VFX);

        if (perfectVFXRoot) perfectVFXRoot.Active = visible;
        if (visualIntensityVFX)
        {
            visualIntensityVFX.SetProcessingEnabled(processing);
            visualIntensityVFX.RefreshVisualIntensity();
        }
        foreach (var extra in interactionVisualExtras)
        {
            extra.SetInteractionEffectsVisible(visible);
            extra.SetInteractionEffectsProcessingEnabled(processing);
            extra.RefreshImmediately();
        }
    }

    public virtual void RhythmGameTweakablesChanged(RhythmGameTweakables tweakables) => RefreshVFXEnabled();

    /// <summary>Shows or hides the area in which a touch counts, for developers.</summary>
    protected virtual void SetDebugVisualsEnabled(bool enabled)
    {
        if (!debugVisuals) return;
        debugVisuals.Object.Active = enabled;
        if (!enabled || Interaction == null) return;
        var start = gameInteractionData.EnableTapBelowFix ? Interaction.LenientHitZoneStartTime : Interaction.UnmodifiedHitZoneStartTime;
        var end = Interaction.HitZoneEndTime;
        debugVisuals.SetupTapArea(trackSplineData!.PixelsPerUnit, LaneWidth, (float)(end - start) * Speed,
            (float)((start + end) / 2 - Interaction.Info.StartExecuteTime) * Speed);
    }
}
