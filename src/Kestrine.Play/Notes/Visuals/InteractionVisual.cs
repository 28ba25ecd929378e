using Vantor.Animation;

namespace Kestrine.Play.Notes.Visuals;

public enum AnimationState { None, FadingOut, ErrorHighlight }

/// <summary>Defines how strongly notes glow at a level of visual intensity and above.</summary>
public sealed class InteractionDataForVisualIntensityLevel
{
    [Authored] public int VisualIntensityLevel;
    [Authored] public float GlowIntensity;
}

/// <summary>
/// Shows a note while it is on the screen. This base class draws nothing: there is a derived class for each kind of note.
/// </summary>
public partial class InteractionVisual : Component, ITimeBasedTweenerChangeListener,
    IRhythmGameTweakablesChangeListener, IVisualIntensityChangeListener, IRhythmGameDataChangeListener, IGameStreakColorsChangeListener,
    iPlayerPrefChangedListener<bool>, IDisposable
{
    const float TIME_TO_TWEEN_GLOW_INTENSITY = 0.5f;

    [Inject] protected readonly RhythmGameAsset rhythmGameAsset = null!;
    [Inject] protected readonly MutatorController mutatorController = null!;
    [Inject] protected readonly GameStreakColorController gameStreakColorController = null!;
    [Inject] protected readonly RhythmGameDataChangeNotifier rhythmGameDataChangeNotifier = null!;
    [Inject] protected readonly RhythmGameTweakables rhythmGameTweakables = null!;
    [Inject] protected readonly VisualIntensityChangeNotifier visualIntensityChangeNotifier = null!;
    [Inject] protected readonly IInteractionVisualFactory interactionVisualFactory = null!;
    [Inject] protected readonly GameInteractionData gameInteractionData = null!;
    [Inject] protected readonly DeviceSettings deviceSettings = null!;
    [Inject] protected readonly KestrineFeatureScaling featureScaling = null!;
    [Inject] protected readonly InteractionDataCache interactionDataCache = null!;

    [Authored] protected InteractionVisualExtra[] interactionVisualExtras = [];
    [Authored]
    InteractionDataForVisualIntensityLevel[] visualIntensityData =
        [new(), new() { VisualIntensityLevel = 1 }, new() { VisualIntensityLevel = 2 },
            new() { VisualIntensityLevel = 3, GlowIntensity = 1 }];

    protected TrackSplineData? trackSplineData;
    protected TrackSplineBeatmapData? trackSplineBeatmapData;
    protected TimeBasedTweener timeBasedTweener = null!;
    protected TimeBasedTweener glowIntensityTweener = null!;
    protected IInteractionCollectableVisual? collectableVisual;
    protected float glowIntensity;
    protected GameStreakColors gameStreakColors;
    protected TapFeedbackData tapFeedbackData;
    protected AnimationState animationState;

    /// <summary>The note that this visual shows. Null while the visual isn't used.</summary>
    public Interaction? Interaction { get; private set; }
    /// <summary>Whether the visual isn't needed any more. Its note then returns it to the factory.</summary>
    public bool IsVisualComplete { get; private set; }
    /// <summary>The minimum distance of the note's star or event tile from either end of the note, as a progress along the track.</summary>
    public float InteractionSpacingSplineProgress { get; set; }

    public virtual float ForceAlpha { get => 1; set { } }
    public virtual float ForceFlash { get => 1; set { } }
    public virtual float MainVisualLaneWidthScale => 1;

    /// <summary>Called once, after the visual was created and its dependencies were injected.</summary>
    public virtual void DoAllocations()
    {
        Object.SetLayerAndChildLayers(RhythmGameAsset.NotesLayer);
        timeBasedTweener = new(this);
        glowIntensityTweener = new(this);
        rhythmGameDataChangeNotifier.AddChangeListener(this, notifyImmediately: true);
        deviceSettings.Developer.DebugSettings_ShowInteractionTapArea.AddListener(this, fireImmediately: false);
    }

    public virtual void Dispose() => RemoveObjectLifeCycleChangeListeners();

    public virtual void SetupForInteraction(Interaction interaction)
    {
        Interaction = interaction;
        InteractionSpacingSplineProgress = 0;
        tapFeedbackData = interactionDataCache.GetTapFeedbackData(interaction.Info.InteractionType);
    }

    public bool IsSetupForInteraction(Interaction interaction) => Interaction == interaction;

    public virtual void ActivateForInteraction(Interaction interaction)
    {
        IsVisualComplete = false;
        if (interaction.IsCheckpoint)
            collectableVisual = interactionVisualFactory.GetInteractionStarVisual();
        else if (interaction is TapInteraction { IsTotaliserEventTile: true })
            collectableVisual = interactionVisualFactory.GetInteractionTotaliserEventVisual();
        collectableVisual?.SetupForInteraction(this);
    }

    public virtual void Cleanup()
    {
        Interaction = null;
        if (collectableVisual != null)
        {
            collectableVisual.Cleanup();
            interactionVisualFactory.ReturnInteractionStarVisual(collectableVisual);
            collectableVisual = null;
        }
        glowIntensityTweener.Reset();
        RemoveActiveLifeCycleChangeListeners();
    }

    public virtual void Tick(double songTime)
    {
        Arrow?.Tick(songTime);
        timeBasedTweener.Tick(songTime);
        glowIntensityTweener.Tick(songTime);
        UpdateVisual(songTime);
        if (hasFaded && Arrow is not { IsFlying: true }) MarkComplete();
    }

    protected virtual void UpdateVisual(double songTime)
    {
        collectableVisual?.UpdateVisual(songTime);
        if (Look != null) PlaceOnTrack(songTime);
    }

    /// <summary>Lets running animations continue while the song is stopped or rewound.</summary>
    public void ReleaseAnimationsFromSongTime()
    {
        timeBasedTweener.TimeType = TimeBasedTweener.eTimeType.SystemTime;
        Arrow?.ReleaseFromSongTime();
    }

    public virtual float GetOverlayUpOffset() => 0;

    protected void MarkComplete() => IsVisualComplete = true;

    protected double GetVisualStartTime(double songTime) => GetHeldTime(songTime) ?? Interaction!.Info.StartExecuteTime;
    protected virtual double GetVisualEndTime(double songTime) => Interaction!.Info.EndExecuteTime;

    /// <summary>
    /// Returns the time at which the visible part of the note begins: half a tile's length before the note's start, or later if the
    /// previous note is too near.
    /// </summary>
    public double GetVisibleStartTime(double songTime) => GetVisualStartTime(songTime)
        - Math.Min(HalfLengthTime, Interaction!.Info.StartExecuteTime - Interaction.Info.SquaredBorderWithPreviousBeatOnLane);

    public virtual double GetVisibleEndTime(double songTime) => GetVisualEndTime(songTime)
        + Math.Min(HalfLengthTime, Interaction!.Info.SquaredBorderWithNextBeatOnLane - Interaction.Info.EndExecuteTime);

    float HalfLengthTime =>
        Interaction!.VisualHeight * 0.5f / trackSplineData!.Spline.LengthPerSplineProgress / Interaction.SplineProgressPerSecond;

    /// <summary>Returns the middle of the visible part of the note, as a screen position.</summary>
    public virtual Vector3 GetCollectablePosition(double songTime)
    {
        var start = Interaction!.GetSplineProgressForTime(songTime, GetVisibleStartTime(songTime)) + InteractionSpacingSplineProgress;
        var end = Interaction.GetSplineProgressForTime(songTime, GetVisibleEndTime(songTime)) - InteractionSpacingSplineProgress;
        return GetScreenPosition((start + end) * 0.5f);
    }

    protected Vector3 GetScreenPosition(float splineProgress) =>
        rhythmGameAsset.InteractionCamera.WorldToScreen(trackSplineBeatmapData!.GetInteractionPointOnLane(
        trackSplineData!.CalculatePositionAndOrientOnSpline(splineProgress), Interaction!.Info.FirstLaneIndex));

    /// <summary>
    /// Returns the alpha that the play's mutators give the note at this position on the track. Classes that draw notes multiply it with the
    /// note's own alpha.
    /// </summary>
    public float GetAlphaAtSplineProgress(float splineProgress) => Interaction == null ? 1
        : mutatorController.GetInteractionAlpha(
            Interaction.Info.FractionOfSong, Interaction.GetFractionBetweenStartAndPerfectOfSplineProgress(splineProgress));

    /// <summary>Called when a touch has started the note.</summary>
    public virtual void ShowStart(double songTime, double touchOffset) { }
    public virtual void ShowComplete(double songTime) { }

    /// <summary>Lets the note's star show whether it was collected or missed. The star is then separate from the note.</summary>
    public void ShowCollectable(double songTime, int starIndex, bool isCollected)
    {
        var visual = collectableVisual;
        collectableVisual = null;
        if (isCollected) visual?.ShowCollection(songTime, starIndex);
        else visual?.ShowMissed(songTime, starIndex);
    }

    protected virtual void AddActiveLifeCycleChangeListeners()
    {
        rhythmGameTweakables.AddListener(this, notifyImmediately: true);
        visualIntensityChangeNotifier.AddChangeListener(this, notifyImmediately: true);
        gameStreakColorController.AddChangeListener(this, notifyImmediately: true);
    }

    protected virtual void RemoveActiveLifeCycleChangeListeners()
    {
        rhythmGameTweakables.RemoveListener(this);
        visualIntensityChangeNotifier.RemoveChangeListener(this);
        gameStreakColorController.RemoveChangeListener(this);
    }

    protected virtual void RemoveObjectLifeCycleChangeListeners()
    {
        rhythmGameDataChangeNotifier.RemoveChangeListener(this);
        deviceSettings.Developer.DebugSettings_ShowInteractionTapArea.RemoveListener(this);
    }

    public virtual void RhythmGameDataChanged(
        TrackSplineData? trackSplineData, TrackSplineBeatmapData? trackSplineBeatmapData, BeatmapInstance? beatmapInstance)
    {
        this.trackSplineData = trackSplineData;
        this.trackSplineBeatmapData = trackSplineBeatmapData;
    }

    public virtual void GameStreakColorsChanged(GameStreakColors colors) => SetStreakColors(colors);

    public virtual void SetStreakColors(GameStreakColors colors)
    {
        gameStreakColors = colors;
        collectableVisual?.SetStreakColors(colors);
        RefreshGlowColor();
    }

    public void PlayerPrefChanged(PlayerPrefKeyItem<bool> item)
    {
        if (item == deviceSettings.Developer.DebugSettings_ShowInteractionTapArea) SetDebugVisualsEnabled(item.Value);
    }

    public virtual void VisualIntensityChanged(int level, bool instant)
    {
        var glow = glowIntensity;
        foreach (var row in visualIntensityData)
        {
            if (level < row.VisualIntensityLevel) break;
            glow = row.GlowIntensity;
        }
        if (instant)
        {
            glowIntensityTweener.Reset();
            SetGlowIntensity(glow);
        }
        else if (glow != glowIntensity)
            glowIntensityTweener.TweenForSystemTime(glowIntensity, glow, TIME_TO_TWEEN_GLOW_INTENSITY, Ease.Linear);
    }

    public virtual void SetGlowIntensity(float intensity)
    {
        glowIntensity = intensity;
        RefreshGlowColor();
    }

    public virtual void TimeBasedTweenerComplete(TimeBasedTweener tweener)
    {
        if (tweener == timeBasedTweener) AnimationStateComplete();
    }

    /// <summary>Called when an animation has ended. If the note has faded out, it is removed in the next frame.</summary>
    public void AnimationStateComplete()
    {
        hasFaded = animationState == AnimationState.FadingOut;
        animationState = AnimationState.None;
    }

    public virtual void TimeBasedTweenerChanged(TimeBasedTweener tweener, float progress, float value)
    {
        if (tweener == glowIntensityTweener) SetGlowIntensity(value);
        else if (tweener == timeBasedTweener && animationState == AnimationState.FadingOut) Alpha = 1 - value;
    }
}
