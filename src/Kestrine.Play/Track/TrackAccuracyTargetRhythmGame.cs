/*
 * Connects the perfect bar's view to a running play. Build hands the track, the lanes, the beatmap
 * and the skin to the view, which does the drawing. Changes of the intensity go to the colour
 * setter, which reports its colours back to this class as a listener, and from here they reach the
 * glow sprites. Streak colours and beatmap changes are passed straight to the view, and Tick keeps
 * its sprites in place.
 */
namespace Kestrine.Play.Track;

/// <summary>The perfect bar of a play, which has the streak's colours.</summary>
public sealed class TrackAccuracyTargetRhythmGame :
    TrackPart, IVisualIntensityChangeListener, IVisualIntensityColorSetterChangeListener, IGameStreakColorsChangeListener
{
    [Inject] readonly RhythmGameAsset rhythmGameAsset = null!;
    [Inject] readonly GameInteractionData gameInteractionData = null!;
    [Inject] readonly VisualIntensityChangeNotifier visualIntensityChangeNotifier = null!;
    [Inject] readonly GameStreakColorController gameStreakColorController = null!;
    [Inject] readonly RhythmGameTrackSkinProvider trackSkinProvider = null!;

    [Authored] TrackAccuracyTargetView targetView = null!;
    [Authored] Color defaultGlowColor = new(1, 1, 1, 0);
    [Authored] RhythmGameSpriteElement[] intensityGlowSpriteMeshTintables = [];
    [Authored] VisualIntensityDefinition? glowVisualIntensityDefinition = null;
    [Authored] VisualIntensityColorSetter? glowVisualIntensityColorSetter = null;

    public float PerfectZoneLerpValue { get => targetView.PerfectZoneLerpValue; set => targetView.PerfectZoneLerpValue = value; }
    public float PerfectZoneIndentLerpValue
    {
        get => targetView.PerfectZoneIndentLerpValue;
        set => targetView.PerfectZoneIndentLerpValue = value;
    }
    public float PerfectZoneBarHeightInSeconds => targetView.PerfectZoneBarHeightInSeconds;

    protected override void OnCreated()
    {
        base.OnCreated();
        visualIntensityChangeNotifier.AddChangeListener(this, notifyImmediately: true);
        // Unlike the intensity, the streak's colours aren't requested at once, so the bar keeps
        // its own tints until the first change is reported.
        gameStreakColorController.AddChangeListener(this, notifyImmediately: false);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        visualIntensityChangeNotifier.RemoveChangeListener(this);
        gameStreakColorController.RemoveChangeListener(this);
    }

    protected override void Build(TrackSplineData track, TrackSplineBeatmapData lanes, BeatmapInstance beatmap)
    {
        if (beatmap.SongTemplate is { } song && glowVisualIntensityColorSetter)
        {
            // A packed colour of 0 means that the skin doesn't define one. The song's glow colour
            // is used then, as it is without a skin.
            var ofSkin = trackSkinProvider.Skin?.trackIntensityGlowColor ?? 0;
            var glow = ofSkin == 0 ? song.GetTrackIntensityGlowColor() : ColourUtils.ToColour(ofSkin);
            glowVisualIntensityColorSetter.Setup(glowVisualIntensityDefinition, this, defaultGlowColor, defaultGlowColor, glow, glow);
        }
        // This also runs for a beatmap without a song, since only the glow's colours depend on the
        // song.
        targetView.Setup(
            new(rhythmGameAsset.InteractionCamera, trackSkinProvider.Skin, gameInteractionData.UseDeluxeGoldSkin, track, lanes, beatmap));
    }

    /// <summary>Places the sprites again. The song's time isn't used, since only the intro moves the perfect bar.</summary>
    public void Tick(double songTime)
    {
        if (ProcessingEnabled) targetView.UpdateSprites();
    }

    /// <summary>
    /// The view stores the beatmap and places its sprites again, but it calculates the bar's height
    /// only in Setup.
    /// </summary>
    public void BeatmapInstanceChanged(BeatmapInstance? beatmapInstance) => targetView.BeatmapInstanceChanged(beatmapInstance);

    public void VisualIntensityChanged(int intensityLevel, bool instant)
    {
        // The colour setter is optional. Without it, no glow colour arrives in
        // VisualIntensityColorSetterChanged.
        if (glowVisualIntensityColorSetter) glowVisualIntensityColorSetter.VisualIntensityChanged(intensityLevel, instant);
    }

    public void VisualIntensityColorSetterChanged(VisualIntensityColorSetter setter, Color newColorA, Color newColorB)
    {
        // Only the second colour is used, both for the view's own glow and for the additional
        // sprites.
        targetView.ChangeIntensityGlowSpriteTint(newColorB);
        foreach (var sprite in intensityGlowSpriteMeshTintables) sprite.Tint = newColorB;
    }

    public void GameStreakColorsChanged(GameStreakColors colors) => targetView.GameStreakColorsChanged(colors);
}
