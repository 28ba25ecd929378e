using Vantor.Animation;

namespace Kestrine.Play.Notes.Visuals;

// The common part of notes that are drawn on the bent track: their position, how they appear, light up and fade, and the glow and effects
// around them.
public partial class InteractionVisual
{
    static readonly int TintColorID = Shader.Property("_TintColor");

    [Inject(Optional = true)] protected readonly RhythmGameMaterialProvider? rhythmGameMaterialProvider = null;

    /// <summary>Heights above the track, in heights of the tile.</summary>
    [Authored] protected float hazeHeightScale = 1.1f;
    [Authored] protected float outlineHeightScale = 0.9f;
    [Authored] float vfxHeightScale = 1.1f;
    /// <summary>Holds the note's effects.</summary>
    [Authored] SceneObject? perfectVFXRoot = null;
    [Authored] VisualIntensityVFX? visualIntensityVFX = null;
    [Authored] InteractionBendyDebugVisuals? debugVisuals = null;

    /// <summary>How long before its perfect time a touch took the note and stopped it there; null while it runs with the song.</summary>
    protected double? takenBeforePerfect;
    double holdStartOffsetFromStart;
    /// <summary>By how much the finger that holds it was late.</summary>
    double heldTouchOffset;
    float alpha = 1, alphaLeftByRules = 1, alphaMultipler = 1;
    bool hasFaded, placedOnTrack;

    /// <summary>Null for visuals that draw nothing.</summary>
    protected virtual INoteLook? Look => null;
    /// <summary>The arrow of notes that end with a swipe. It may fly on after the note has faded.</summary>
    protected virtual FlickArrow? Arrow => null;

    /// <summary>The note's own alpha. The play's mutators and AlphaMultiplier may dim it further.</summary>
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

    /// <summary>Whether the note has effects. Not on checkpoints, whose stars would outshine them.</summary>
    protected virtual bool HasVFX => Interaction is { IsCheckpoint: false } && deviceSettings.Developer.DebugSettings_TileVfx.Value;
    protected bool ShowsHits => deviceSettings.Developer.DebugSettings_TileHitAnimation.Value;

    protected float LaneWidth => trackSplineBeatmapData!.LaneWidth;
    /// <summary>World units of track for a second of the song.</summary>
    protected float Speed => Interaction!.Info.VisualSizeInformation.TrackSplineDistancePerSecondWorldUnits;

    // Position

    double? HeldOffset => takenBeforePerfect != null && Interaction!.SnapStartToPerfect ? 0 : takenBeforePerfect;

    /// <summary>How long before its perfect time a finger began to hold the note; 0 until then, and where it snaps to that time.</summary>
    public double HoldStartOffsetFromStart => Interaction is { SnapStartToPerfect: false } ? holdStartOffsetFromStart : 0;
    /// <summary>The middle of its lane where the note's start is; null before its first frame.</summary>
    public Vector3? WorldPositionForStartAccuracyFeedback => placedOnTrack ? Object.Position : null;

    /// <summary>Where the note's start is on the track.</summary>
    public virtual float GetInteractionPerfectLineSplineProgress(double songTime) => HeldOffset is { } offset
        ? Interaction!.GetSplineProgressForTime(0, offset)
        : Interaction!.GetSplineProgressForTime(songTime, Interaction.Info.StartExecuteTime);

    /// <summary>
    /// Where a ribbon's start is on the track. A touch doesn't stop a ribbon: it runs on until its end has reached the perfect line.
    /// </summary>
    protected float GetRibbonProgress(double songTime) =>
        Interaction!.GetSplineProgressForTime(Math.Min(songTime, Interaction.Info.EndExecuteTime), Interaction.Info.StartExecuteTime);

    /// <summary>Returns when the visible body of a hold ends: at its own end, or earlier at the border with the next note.</summary>
    protected double GetHoldVisibleEndTime(double songTime) =>
        GetVisualEndTime(songTime) + Math.Min(0, Interaction!.Info.SquaredBorderWithNextBeatOnLane - Interaction.Info.EndExecuteTime);

    /// <summary>The song time that belongs to the place where the note's start is held; null while the note runs with the song.</summary>
    double? GetHeldTime(double songTime) => songTime + HeldOffset;

    /// <summary>From now on its start stays where the finger took it, and its far end comes nearer with the song.</summary>
    protected void Hold(double songTime, double touchOffset)
    {
        takenBeforePerfect = holdStartOffsetFromStart = Interaction!.TimeForPerfect - songTime;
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

    /// <summary>The length of a hold's body before the note's start, towards the player.</summary>
    protected float LengthBeforeStart =>
        Speed * (float)(Interaction!.Info.StartExecuteTime - Interaction.Info.VisualSizeInformation.VisualStartTimeInSeconds);

    /// <summary>What is left of a hold's body after its start, while it is held.</summary>
    protected float GetLengthLeft(double songTime, double endTime) =>
        Speed * (float)Math.Max(endTime - (GetHeldTime(songTime) ?? songTime), 0);

    /// <summary>Returns the screen position of what a hold carries, which runs along the hold with the song.</summary>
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

    /// <summary>Shows the note at the far end of the track. Called once its parts are set up.</summary>
    protected void Appear()
    {
        takenBeforePerfect = null;
        holdStartOffsetFromStart = 0;
        hasFaded = placedOnTrack = false;
        animationState = AnimationState.None;
        timeBasedTweener.Reset();
        Tweens.KillAll(this);
        Alpha = 1;
        foreach (var extra in interactionVisualExtras) extra.Initialise();
        ShowHaze(HasVFX);
        SetDebugVisualsEnabled(deviceSettings.Developer.DebugSettings_ShowInteractionTapArea.Value);
        AddActiveLifeCycleChangeListeners();
    }

    /// <param name="lightsTile">The tile itself lights up, not only what is around it.</param>
    protected void Flash(bool lightsTile = true)
    {
        collectableVisual?.InteractionInputStart();
        ShowHaze(false);
        Look?.Flash(lightsTile);
        foreach (var extra in interactionVisualExtras) extra.DoHitAnimation();
    }

    /// <summary>Shows that a ribbon was touched. Unlike other holds, it runs on under the finger.</summary>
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

    /// <summary>Lets the note that ended a play blink. Doesn't use the song's time, which stands still then.</summary>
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

    /// <summary>The material is shared by all glows of its kind.</summary>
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

    /// <summary>Lays a haze around a tile that reaches as far beyond its ends as beyond its sides, however short the tile is.</summary>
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

    /// <summary>Shows the effects if the device's performance level, the settings and the developer options allow it.</summary>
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

    /// <summary>Shows developers where a touch counts.</summary>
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
