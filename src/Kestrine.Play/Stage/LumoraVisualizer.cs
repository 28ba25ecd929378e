/*
 * Keeps the record above the track in step with the screen, the skin, the streak, the visual
 * intensity and the music. OnCreated gathers the impacts and default colours, then subscribes to
 * notifiers, several of which call back at once, so its order matters. Colours take a detour:
 * RhythmGameDataChanged gives each colour setter its choices, VisualIntensityChanged tells the
 * setters the level, and VisualIntensityColorSetterChanged applies the resulting pair to the
 * matching visuals. Impacts from the chart are only queued when they occur, and OnUpdate fires
 * them.
 */
using static Kestrine.Play.Notes.RhythmGameTweakables;

namespace Kestrine.Play.Stage;

/// <summary>
/// The vinyl record above the track, with the player's score on it. Its ring moves with the bass, and bars of the equaliser extend from it
/// on both sides. Charts can trigger effects around it, which are called impacts.
/// </summary>
public sealed class LumoraVisualizer :
    Component, IMusicEQChangeListener, IVisualIntensityColorSetterChangeListener, IVisualIntensityChangeListener,
        IRhythmGameTweakablesChangeListener,
    IRhythmGameDataChangeListener, IGameStreakColorsChangeListener, IBeatmapVisualImpactListener, IVisualizerProvider
{
    /// <summary>
    /// The controller groups listeners by this number, so adding and removing must both use it.
    /// </summary>
    const int NUM_EQ_BARS_TO_TRACK = 8;
    const float SecondsForEachTestImpact = 3;

    static readonly int TopColorId = Shader.Property("_TopColor"), BottomColorId = Shader.Property("_BottomColor");

    [Inject] readonly GameCamera gameCamera = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly RhythmGameTweakables rhythmGameTweakables = null!;
    [Inject(Optional = true)] readonly IMusicEQController? musicEQController = null;
    [Inject] readonly RhythmGameDataChangeNotifier rhythmGameDataChangeNotifier = null!;
    [Inject] readonly VisualIntensityChangeNotifier visualIntensityChangeNotifier = null!;
    [Inject] readonly KestrineFeatureScaling featureScaling = null!;
    [Inject] readonly GameStreakColorController streakController = null!;
    [Inject(Optional = true)] readonly BeatmapPlayer? beatmapPlayer = null;
    [Inject] readonly GameInteractionData gameInteractionData = null!;
    [Inject] readonly RhythmGameTrackSkinProvider trackSkinProvider = null!;
    [Inject] readonly SessionTrackSkinAssetLoader skinAssetLoader = null!;
    [Inject(Optional = true)] readonly Signal<StreakIndexChangedEvent>? streakChanged = null;

    [Authored] SceneObject rootObjectToScale = null!;
    [Authored] SpriteRenderer speakerConeSprite = null!;
    [Authored] Renderer circleBoundsRendererToUse = null!;
    [Authored] FrequencyRangeListener fascinatorListener = null!;
    [Authored] SpriteVisualIntensityChangingData fascinatorColorableData = null!;
    [Authored] StraightEqualizerVisualIntensityChangingData[] topStraightEqualizersColorableData = [];
    [Authored] StraightEqualizer leftEqualizer = null!;
    [Authored] StraightEqualizer rightEqualizer = null!;
    [Authored] SceneObject visualImpactsRoot = null!;
    [Authored] SceneObject deluxeRim = null!;
    [Authored] PlasmaVortexVfx vortexVfx = null!;
    /// <summary>
    /// The streak milestones at which impacts have the song's colour. At other milestones, impacts are white. If this list is null, impacts
    /// have the streak's colour.
    /// </summary>
    [Authored] int[]? streaksIndexesUsingSongColor = null;
    /// <summary>Helps the authors of impacts: shows every impact in turn, and ignores those that the song triggers.</summary>
    [Authored] bool DebugTestTriggersMode = false;

    VisualImpactQueue queuedImpacts = null!;
    VisualImpact[] impacts = [];
    (Color A, Color B)[] defaultEqualizerColors = [];
    /// <summary>
    /// Stays null until a skin's texture has arrived. PositionAndScaleForScreen then applies it
    /// again on each fit.
    /// </summary>
    Vector3? speakerConeLocalScale;
    /// <summary>
    /// The authored height of the vinyl record. It is measured before a skin replaces the record, since a skin's record may be larger on
    /// purpose.
    /// </summary>
    float? circleHeight;
    bool hasCustomSpeakConeTexture, eqProcessingEnabled = true;
    int debugTestTriggersIndex;

    /// <summary>
    /// While this is false, the fascinator keeps the last value that it received.
    /// </summary>
    public bool AnimateFasinator { get; set; } = true;
    public Color CurrentImpactColor { get; private set; }

    protected override void OnCreated()
    {
        // The queue has to exist before this object listens to the watcher, since
        // VisualImpactOccurred adds to it.
        queuedImpacts = new(gameConfig.Gameplay.defaultDovuvediPriorities, featureScaling);
        impacts = [.. visualImpactsRoot.GetAllInChildren<VisualImpact>(true)];
        foreach (var impact in impacts)
            if (impact.VisualImpactTemplate is { } template) queuedImpacts.Connect(template.id, impact.VisualizerTrigger);

        // The colours are saved before the notifiers below can cause them to be overwritten.
        // RhythmGameDataChanged needs the authored values each time it runs, not those of the last
        // intensity.
        defaultEqualizerColors = Array.ConvertAll(
            topStraightEqualizersColorableData, bars => (bars.StraightEqualizer.ColorA, bars.StraightEqualizer.ColorB));
        beatmapPlayer?.VisualImpactWatcher.AddListener(this);
        vortexVfx.Object.Active = gameInteractionData.IsDeluxeMode;
        // The gold rim gives way to a skin that has its own image or texture for the circle.
        // Without a skin, the deluxe setting alone decides.
        deluxeRim.Active = gameInteractionData.UseDeluxeGoldSkin
            && trackSkinProvider.Skin is not ({ topCircleImage: not null } or { topCircleTexture: not null });

        streakController.AddChangeListener(this, notifyImmediately: true);
        rhythmGameTweakables.AddListener(this, notifyImmediately: true);
        streakChanged?.Add(evt => ChooseImpactColor(evt.StreakIndex), this);
        // This comes after the streak controller's immediate call. With a list of milestones it
        // replaces the colour from that call, and without one it leaves that colour in place.
        ChooseImpactColor(-1);
        fascinatorListener.UpdateValue(0);
        musicEQController?.AddListener(NUM_EQ_BARS_TO_TRACK, this);
        // The setters get their colours and definitions from this immediate call, before the next
        // line sends them the current intensity.
        rhythmGameDataChangeNotifier.AddChangeListener(this, notifyImmediately: true);
        visualIntensityChangeNotifier.AddChangeListener(this, notifyImmediately: true);

        // The first fit measures the record's height, so it must come before the skin's cone is
        // loaded. Otherwise a cone that is larger on purpose would be shrunk to the usual size.
        FitScreen();
        Display.Resized += FitScreen;
        LoadConeOfSkin();
    }

    protected override void OnDestroyed()
    {
        // The event belongs to the type Display and not to an instance. A handler left on it would
        // keep this object referenced and run FitScreen after its destruction.
        Display.Resized -= FitScreen;
        beatmapPlayer?.VisualImpactWatcher.RemoveListener(this);
        rhythmGameTweakables.RemoveListener(this);
        musicEQController?.RemoveListener(NUM_EQ_BARS_TO_TRACK, this);
        rhythmGameDataChangeNotifier.RemoveChangeListener(this);
        visualIntensityChangeNotifier.RemoveChangeListener(this);
        streakController.RemoveChangeListener(this);
        skinAssetLoader.RemoveInterestInImage(trackSkinProvider.Skin?.topCircleImage);
    }

    protected override void OnUpdate()
    {
        queuedImpacts.Fire();
        // The index advances every three seconds and wraps around. With four impacts, 7 seconds
        // give index 2, and 13 seconds give index 0 again. The check of the length prevents a
        // remainder by zero.
        if (DebugTestTriggersMode && impacts.Length > 0) FireTestImpact((int)(Time.Now / SecondsForEachTestImpact % impacts.Length));
    }

    public void VisualImpactOccurred(BeatmapVisualImpactBeatTemplate impact)
    {
        // Chart impacts wait in the queue until the next OnUpdate. In test mode they are dropped,
        // so that only the impact under test is seen.
        if (!DebugTestTriggersMode) queuedImpacts.Add(impact);
    }

    void FireTestImpact(int index)
    {
        // OnUpdate calls this every frame, so an impact is triggered only when the index changes.
        if (index == debugTestTriggersIndex) return;
        debugTestTriggersIndex = index;
        impacts[index].VisualizerTrigger.TriggerActions();
        Logger.Info("Triggering test impact:", impacts[index].VisualImpactTemplate?.idLabel);
    }

    void LoadConeOfSkin()
    {
        if (trackSkinProvider.Skin is not { } skin) return;
        skinAssetLoader.LoadTextureOrNull(skin.topCircleImage, skin.topCircleTexture, texture =>
        {
            // The callback may run after the sprite is gone, and the texture may be missing. In
            // both cases the existing cone stays as it is.
            if (!texture || !speakerConeSprite || speakerConeSprite.Sprite is not { } shown) return;
            speakerConeSprite.Sprite = new(texture, new(0, 0, texture.Width, texture.Height), new(0.5f), shown.PixelsPerUnit);
            // White shows the texture in its own colours. The flag below then stops
            // GameStreakColorsChanged from tinting it.
            speakerConeSprite.Color = Color.White;
            hasCustomSpeakConeTexture = true;
            speakerConeLocalScale = skin.TopCircleScale();
            speakerConeSprite.Object.LocalScale = speakerConeLocalScale.Value;
        });
    }

    void FitScreen() => PositionAndScaleForScreen(gameCamera.Cam,
        RhythmGameHUDUtils.GetCircleHeightToScreenHeight(gameConfig.TopOfFunnelConfig),
        RhythmGameHUDUtils.GetCircleCenterYScreenHeightFraction(gameConfig.TopOfFunnelConfig));

    /// <summary>Moves the vinyl record behind the score, and gives it the size of the HUD's circle.</summary>
    public void PositionAndScaleForScreen(Camera camera, float centralCircleHeightToScreenHeight, float centralCircleScreenHeightYFraction)
    {
        // Scale and position are reset first, so that the result depends only on the camera and
        // the fractions and not on an earlier fit.
        rootObjectToScale.LocalScale = Vector3.One;
        rootObjectToScale.LocalPosition = Vector3.Zero;
        // The bounds are in world units and include the root's scale, which is why they are read
        // while it is one. Later calls reuse the first measurement.
        var height = circleHeight ??= circleBoundsRendererToUse.WorldBounds.Size.Y;
        if (speakerConeLocalScale is { } coneScale) speakerConeSprite.Object.LocalScale = coneScale;
        var distance = (rootObjectToScale.Position - camera.Object.Position).Length();
        // The top and bottom of the view are taken at the record's own distance from the camera,
        // which gives the height that is visible at that depth.
        var screenHeight = (camera.ViewportToWorld(new(0, 1, distance)) - camera.ViewportToWorld(new(0, 0, distance))).Length();
        // If 20 units are visible, the circle should fill 0.25 of them and the record is 4 units
        // high, the scale is 20 * 0.25 / 4 = 1.25.
        var scale = screenHeight * centralCircleHeightToScreenHeight / height;
        rootObjectToScale.LocalScale = new(scale, scale, 1);
        rootObjectToScale.Position = camera.ViewportToWorld(new(0.5f, centralCircleScreenHeightYFraction, distance));
    }

    public void SetVisualImpactsVisible(bool visible) => visualImpactsRoot.Active = visible;
    public void SetVisualImpactsVisualsEnabled(bool on) => SetVisualImpactsVisible(on);

    public void SetStraightEQsVisible(bool visible)
    {
        rightEqualizer.Object.Active = visible;
        leftEqualizer.Object.Active = visible;
    }

    public void RhythmGameTweakablesChanged(RhythmGameTweakables tweakables)
    {
        SetVisualImpactsVisible(featureScaling.WhizzbangsEnabled && tweakables.IsTweakableVisualsEnabled(Tweakable.WhizzBangs));
        // Processing and visibility are switched separately. This flag governs only the
        // fascinator's updates in MusicEQChanged, while the next call shows or hides the bars.
        eqProcessingEnabled = featureScaling.GameHUDEqualizersActive && tweakables.IsTweakableProcessingEnabled(Tweakable.WhizzBangs)
            && tweakables.IsTweakableProcessingEnabled(Tweakable.WhizzBangEqualizer);
        SetStraightEQsVisible(featureScaling.GameHUDEqualizersActive && tweakables.IsTweakableVisualsEnabled(Tweakable.WhizzBangEqualizer));
    }

    public void RhythmGameDataChanged(
        TrackSplineData? trackSplineData, TrackSplineBeatmapData? trackSplineBeatmapData, BeatmapInstance? beatmapInstance)
    {
        var skin = trackSkinProvider.Skin;
        var song = beatmapInstance?.SongTemplate;
        Color dark = song.GetDarkColor(), light = song.GetBaseColor();
        // The fascinator's current colour can serve as its default, because intensity changes are
        // written to its material's properties and not to Colorable.Color. The bars' own colours
        // are overwritten, hence the saved pairs below.
        SetUp(fascinatorColorableData.VisualIntensityColorSetter, fascinatorColorableData.VisualIntensityDefinition,
            fascinatorColorableData.Colorable.Color, fascinatorColorableData.Colorable.Color);
        // Both arrays have the same order and length, since the saved colours were converted from
        // the bars' array.
        for (var i = 0; i < defaultEqualizerColors.Length; i++)
        {
            var bars = topStraightEqualizersColorableData[i];
            SetUp(
                bars.VisualIntensityColorSetter, bars.VisualIntensityDefinition, defaultEqualizerColors[i].A, defaultEqualizerColors[i].B);
        }
        // Impacts start from their trigger's own colours, and the skin's equaliser colours don't
        // apply to them.
        foreach (var impact in impacts)
            impact.VisualIntensityColorSetter.Setup(
                impact.VisualIntensityDefinition, this, impact.VisualizerTrigger.baseColor,
                impact.VisualizerTrigger.darkColor, dark, light);

        // A skin has one colour for each state, which replaces both colours of the pair, so a
        // gradient becomes a single colour. Without it, the defaults and the song's dark and light
        // colours are used.
        void SetUp(VisualIntensityColorSetter setter, VisualIntensityDefinition definition, Color defaultA, Color defaultB) =>
            setter.Setup(definition, this, Choose(skin?.topEqDefaultColor, defaultA), Choose(skin?.topEqDefaultColor, defaultB),
                Choose(skin?.topEqStreakColor, dark), Choose(skin?.topEqStreakColor, light));

        // Zero counts as unset, just like null, so a skin can't choose the packed colour 0.
        static Color Choose(int? ofSkin, Color otherwise) => ofSkin is { } packed and not 0 ? ColourUtils.ToColour(packed) : otherwise;
    }

    public void VisualIntensityChanged(int intensityLevel, bool instant)
    {
        fascinatorColorableData.VisualIntensityColorSetter.VisualIntensityChanged(intensityLevel, instant);
        foreach (var bars in topStraightEqualizersColorableData)
            bars.VisualIntensityColorSetter.VisualIntensityChanged(intensityLevel, instant);
        foreach (var impact in impacts) impact.VisualIntensityColorSetter.VisualIntensityChanged(intensityLevel, instant);
    }

    /// <summary>
    /// The setter identifies the visual that the colours are for. No branch returns early, so
    /// visuals that share a setter are all updated.
    /// </summary>
    public void VisualIntensityColorSetterChanged(VisualIntensityColorSetter setter, Color newColorA, Color newColorB)
    {
        if (setter == fascinatorColorableData.VisualIntensityColorSetter)
        {
            var light = fascinatorColorableData.Colorable.Material!.Properties;
            light.Set(TopColorId, newColorA);
            light.Set(BottomColorId, newColorB);
        }
        foreach (var bars in topStraightEqualizersColorableData)
            if (setter == bars.VisualIntensityColorSetter)
            {
                // The bars take the pair in reverse: the first colour goes to ColorB and the
                // second to ColorA.
                bars.StraightEqualizer.ColorA = newColorB;
                bars.StraightEqualizer.ColorB = newColorA;
            }
        foreach (var impact in impacts)
            if (setter == impact.VisualIntensityColorSetter) impact.VisualizerTrigger.SetColors(newColorA, newColorB);
    }

    public void GameStreakColorsChanged(GameStreakColors colors)
    {
        // This and ChooseImpactColor divide the work by the same null check, so only one of them
        // ever determines the impacts' colour.
        if (streaksIndexesUsingSongColor == null) CurrentImpactColor = colors.whizzbangColor;
        if (!hasCustomSpeakConeTexture) speakerConeSprite.Color = colors.speakerConeColor;
    }

    void ChooseImpactColor(int streak)
    {
        if (streaksIndexesUsingSongColor == null) return;
        // With milestones 2 and 4, streak 2 gives the song's base colour and streak 3 gives white.
        // Without a beatmap player there is no song to ask, so the result is white.
        CurrentImpactColor = streaksIndexesUsingSongColor.Contains(streak) && beatmapPlayer != null
            ? beatmapPlayer.SongTemplate.GetBaseColor() : Color.White;
    }

    public void MusicEQChanged(EQBarData[] eqBarDataValues, float[] rawValues)
    {
        // Bar 0 covers the lowest frequencies, so the fascinator follows the bass. The other bars
        // aren't used here.
        if (eqProcessingEnabled && AnimateFasinator) fascinatorListener.UpdateValue(rawValues[0]);
    }
}
