using Vantor.Animation;

namespace Kestrine.Play.Notes.Visuals;

// What all notes share that are drawn on the bent track: where they lie, how they appear, light up and fade, and what shines around them.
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

    /// <summary>Null for what draws nothing.</summary>
    protected virtual INoteLook? Look => null;
    /// <summary>Of notes that end with a swipe. It may fly on after the note has faded.</summary>
    protected virtual FlickArrow? Arrow => null;

    /// <summary>Its own opacity. What dims it from outside comes on top.</summary>
    public float Alpha
    {
        get => alpha;
        set
        {
            alpha = value;
            RefreshAlpha();
        }
    }

    protected float AlphaMultipler
    {
        get => alphaMultipler;
        set
        {
            alphaMultipler = value;
            RefreshAlpha();
            RefreshGlowColor();
        }
    }

    /// <summary>Stars outshine effects.</summary>
    protected virtual bool HasVFX => Interaction is { IsCheckpoint: false } && deviceSettings.Developer.DebugSettings_TileVfx.Value;
    protected bool ShowsHits => deviceSettings.Developer.DebugSettings_TileHitAnimation.Value;

    protected float LaneWidth => trackSplineBeatmapData!.LaneWidth;
    /// <summary>World units of track for a second of the song.</summary>
    protected float Speed => Interaction!.Info.VisualSizeInformation.TrackSplineDistancePerSecondWorldUnits;

    // Where it lies

    double? HeldOffset => takenBeforePerfect == null ? null : Interaction!.SnapStartToPerfect ? 0 : takenBeforePerfect;

    /// <summary>How long before its perfect time a finger began to hold the note; 0 until then, and where it snaps to that time.</summary>
    public double HoldStartOffsetFromStart => Interaction is { SnapStartToPerfect: false } ? holdStartOffsetFromStart : 0;
    /// <summary>The middle of its lane where the note's start is; null before its first frame.</summary>
    public Vector3? WorldPositionForStartAccuracyFeedback => placedOnTrack ? Object.Position : null;

    /// <summary>Where the note's start is on the track.</summary>
    public virtual float GetInteractionPerfectLineSplineProgress(double songTime) => HeldOffset is { } offset
        ? Interaction!.GetSplineProgressForTime(0, offset)
        : Interaction!.GetSplineProgressForTime(songTime, Interaction.Info.StartExecuteTime);

    /// <summary>Ribbons aren't stopped by a touch, but when all of them has passed.</summary>
    protected float GetRibbonProgress(double songTime) =>
        Interaction!.GetSplineProgressForTime(Math.Min(songTime, Interaction.Info.EndExecuteTime), Interaction.Info.StartExecuteTime);

    /// <summary>Holds end where they end, or at their neighbour.</summary>
    protected double GetHoldVisibleEndTime(double songTime) =>
        GetVisualEndTime(songTime) + Math.Min(0, Interaction!.Info.SquaredBorderWithNextBeatOnLane - Interaction.Info.EndExecuteTime);

    /// <summary>The song time that has its place where the note's start is held; null while it runs with the song.</summary>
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

    /// <summary>Of a hold's body, towards the player.</summary>
    protected float LengthBeforeStart =>
        Speed * (float)(Interaction!.Info.StartExecuteTime - Interaction.Info.VisualSizeInformation.VisualStartTimeInSeconds);

    /// <summary>What is left of a hold's body after its start, while it is held.</summary>
    protected float GetLengthLeft(double songTime, double endTime) =>
        Speed * (float)Math.Max(endTime - (GetHeldTime(songTime) ?? songTime), 0);

    /// <summary>What a hold carries runs along it while it is held.</summary>
    protected Vector3 GetCollectablePositionAlong(double songTime)
    {
        var info = Interaction!.Info;
        var start = Interaction.GetSplineProgressForTime(songTime, GetVisibleStartTime(songTime)) + InteractionSpacingSplineProgress;
        var end = Interaction.GetSplineProgressForTime(songTime, GetVisibleEndTime(songTime)) - InteractionSpacingSplineProgress;
        var length = info.EndExecuteTime - info.StartExecuteTime;
        var passed = length > 0 ? (songTime - info.StartExecuteTime) / length : 1;
        return GetScreenPosition(float.Lerp(start, end, (float)Math.Clamp(passed, 0, 1)));
    }

    // What happens to it

    /// <summary>At the far end of the track, once its parts look as they should.</summary>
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

    /// <summary>Ribbons run on under the finger.</summary>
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

    /// <summary>The note that ended a play blinks, by the clock of the frames: the song stands still then.</summary>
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

    // What shines around it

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

    /// <summary>A haze, as far beyond the ends of the tile as beyond its sides, however short it is.</summary>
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

    /// <summary>Asks the device's level, the settings and the developers' switches.</summary>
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
