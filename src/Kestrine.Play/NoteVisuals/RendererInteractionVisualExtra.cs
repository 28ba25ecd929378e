/*
 * Shows or hides a note's decoration and colours it. Creation stores the starting scale, sets up
 * the colours and then registers with three notifiers, whose callbacks pass intensity, song and
 * streak changes to the colours object; that object's own callback writes the material.
 * UpdateVisibleState alone decides visibility, from the intensity, the visible switch and the
 * completed flag. The setters only store their value, so a later call such as RefreshImmediately
 * must apply it.
 */
namespace Kestrine.Play.NoteVisuals;

/// <summary>The lowest visual intensity at which a note's decoration is shown.</summary>
public sealed class RendererInteractionVisualExtraDefinition : Component
{
    /// <summary>
    /// The threshold is inclusive: with 2, level 2 shows the decoration and level 1 hides it.
    /// </summary>
    [Authored] public int IntensityLevelForPlay = 0;
}

/// <summary>A decoration that is shown on a note at high visual intensity, until the note is hit or missed.</summary>
public sealed class RendererInteractionVisualExtra : InteractionVisualExtra,
    IVisualIntensityChangeListener, IRhythmGameDataChangeListener, IGameStreakColorsChangeListener
{
    [Authored] Renderer? renderer = null;
    /// <summary>The name of the material's property that is set to the effect's colour.</summary>
    [Authored] string colorName = "";
    /// <summary>The name of the material's property that gets a random value for each note.</summary>
    [Authored] string randomPropertyName = "";
    [Authored] float randomPropertyMinValue = 0;
    [Authored] float randomPropertyMaxValue = 0;
    [Authored] SceneObject? scaleRoot = null;
    [Authored] RendererInteractionVisualExtraDefinition? visualExtraDefinition = null;
    [Authored(Inline = true)] readonly EffectColors colors = new();

    [Inject] readonly GameStreakColorController gameStreakColorController = null!;
    [Inject] readonly RhythmGameDataChangeNotifier rhythmGameDataChangeNotifier = null!;
    [Inject] readonly VisualIntensityChangeNotifier visualIntensityChangeNotifier = null!;

    Vector3 initialLocalScale;
    float transformScale = 1;
    int visualIntensityLevel = -1;
    bool processingEnabled = true, visualsEnabled = true, visualsComplete;

    protected override void OnCreated()
    {
        // Drawn once per object and not in Initialise, so a decoration that is initialised again
        // keeps its value. With a range of 2 to 4, a draw of 0.25 gives 2.5.
        if (renderer && randomPropertyName.Length > 0)
            renderer.Material!.Properties.Set(
                Shader.Property(randomPropertyName),
                float.Lerp(randomPropertyMinValue, randomPropertyMaxValue, Random.Shared.NextSingle()));
        // Must be read before the listeners are added: an intensity callback reaches
        // UpdateVisibleState, which would otherwise multiply a zero vector and shrink the
        // decoration to nothing.
        if (scaleRoot) initialLocalScale = scaleRoot.LocalScale;
        // Reading the bounds builds the mesh now, instead of when the note comes into view.
        if (renderer) _ = renderer.WorldBounds;

        // The track's skin doesn't change the notes' effects, which keep the song's colours.
        colors.Setup(skin: null, color =>
        {
            if (processingEnabled && renderer && colorName.Length > 0) renderer.Material!.Properties.Set(Shader.Property(colorName), color);
        });

        rhythmGameDataChangeNotifier.AddChangeListener(this, notifyImmediately: true);
        visualIntensityChangeNotifier.AddChangeListener(this, notifyImmediately: true);
        gameStreakColorController.AddChangeListener(this, notifyImmediately: true);
    }

    protected override void OnDestroyed()
    {
        rhythmGameDataChangeNotifier.RemoveChangeListener(this);
        visualIntensityChangeNotifier.RemoveChangeListener(this);
        gameStreakColorController.RemoveChangeListener(this);
    }

    public override void Initialise()
    {
        // Below any threshold of 0 or more, so the decoration stays hidden until the notifier
        // reports a level again, for example through RefreshImmediately.
        visualIntensityLevel = -1;
        visualsComplete = false;
        UpdateVisibleState();
    }

    public override void DoHitAnimation() => Complete();
    public override void DoSoftFailAnimation() => Complete();
    public override void HighlightMissed() => Complete();

    /// <summary>
    /// The completed flag holds until Initialise clears it, so later intensity changes can't bring
    /// the decoration back.
    /// </summary>
    void Complete()
    {
        visualsComplete = true;
        UpdateVisibleState();
    }

    public override void SetTransformScale(float transformScale) => this.transformScale = transformScale;
    public override void SetInteractionEffectsProcessingEnabled(bool enabled) => processingEnabled = enabled;
    public override void SetInteractionEffectsVisible(bool visible) => visualsEnabled = visible;

    public override void RefreshImmediately()
    {
        visualIntensityChangeNotifier.NotifyImmediately(this);
        UpdateVisibleState();
    }

    public void VisualIntensityChanged(int intensityLevel, bool instant)
    {
        // While processing is off, the last level is kept. Song and streak changes still reach the
        // colours object, but its callback then leaves the material alone.
        if (!processingEnabled) return;
        visualIntensityLevel = intensityLevel;
        colors.SetIntensity(intensityLevel, instant);
        UpdateVisibleState();
    }

    public void RhythmGameDataChanged(TrackSplineData? track, TrackSplineBeatmapData? lanes, BeatmapInstance? beatmapInstance) =>
        colors.SetSong(beatmapInstance?.SongTemplate);
    public void GameStreakColorsChanged(GameStreakColors streakColors) => colors.SetStreakColors(streakColors);

    void UpdateVisibleState()
    {
        if (!renderer) return;
        // Starts from the stored scale, not the current one, so repeated calls don't add up: 2
        // with a factor of 1.5 stays 3.
        if (scaleRoot) scaleRoot.LocalScale = initialLocalScale * transformScale;
        var needed = visualExtraDefinition ? visualExtraDefinition.IntensityLevelForPlay : 0;
        renderer.Enabled = !visualsComplete && visualsEnabled && visualIntensityLevel >= needed;
    }
}
