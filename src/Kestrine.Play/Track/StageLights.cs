/*
 * Feeds the shaders with values that all stage materials can share. The colours are set when a
 * listener method reports a change, while the beat and the intensity are set by each call of Tick.
 * The notifiers only store a target for the intensity, and Tick moves the shown value towards it.
 * The listeners are added in OnCreated and removed in OnDestroyed.
 */
namespace Kestrine.Play.Track;

/// <summary>
/// Sets the shaders' global properties for the colours of the stage's lights and the current position in the beat. They are read by
/// stage.glsl.
/// </summary>
public sealed class StageLights : Component, IRhythmGameDataChangeListener, IGameStreakColorsChangeListener, IVisualIntensityChangeListener
{
    const float HighestLevel = 3, LevelsPerSecond = 4;

    static readonly int SongColorId = Shader.Property("_SongColor"), SongDarkColorId = Shader.Property("_SongDarkColor"),
        StreakColorId = Shader.Property("_StreakColor"), BeatId = Shader.Property("_Beat");

    [Inject] readonly RhythmGameDataChangeNotifier rhythmGameDataChangeNotifier = null!;
    [Inject] readonly GameStreakColorController gameStreakColorController = null!;
    [Inject] readonly VisualIntensityChangeNotifier visualIntensityChangeNotifier = null!;

    BeatmapInstance? beatmapInstance;
    float intensity, targetIntensity;

    protected override void OnCreated()
    {
        rhythmGameDataChangeNotifier.AddChangeListener(this, notifyImmediately: true);
        gameStreakColorController.AddChangeListener(this, notifyImmediately: true);
        visualIntensityChangeNotifier.AddChangeListener(this, notifyImmediately: true);
    }

    protected override void OnDestroyed()
    {
        rhythmGameDataChangeNotifier.RemoveChangeListener(this);
        gameStreakColorController.RemoveChangeListener(this);
        visualIntensityChangeNotifier.RemoveChangeListener(this);
    }

    public void Tick(double songTime)
    {
        // The step is limited in both directions, so the intensity can't overshoot its target. At
        // 4 levels per second, a change from 0 to 3 takes 0.75 seconds.
        intensity += Math.Clamp(targetIntensity - intensity, -Time.Delta * LevelsPerSecond, Time.Delta * LevelsPerSecond);
        var beat = beatmapInstance == null ? 0 : songTime * beatmapInstance.SecondsToBeatIndex;
        // Floor also gives a fraction from 0 to 1 before the song begins: beat -0.25 gives -0.25 -
        // (-1) = 0.75.
        var sinceBeat = (float)(beat - Math.Floor(beat));
        // X is 1 on the beat and falls to about 0.02 just before the next one. Z is 1 at the
        // highest level.
        Shader.SetGlobal(BeatId, new Vector4(MathF.Exp(-4 * sinceBeat), (float)beat, intensity / HighestLevel, (float)songTime));
    }

    public void RhythmGameDataChanged(
        TrackSplineData? trackSplineData, TrackSplineBeatmapData? trackSplineBeatmapData, BeatmapInstance? beatmapInstance)
    {
        this.beatmapInstance = beatmapInstance;
        Shader.SetGlobal(SongColorId, Saturate(beatmapInstance?.SongTemplate.GetBaseColor() ?? SongExtensions.DefaultBaseColor));
        Shader.SetGlobal(SongDarkColorId, Saturate(beatmapInstance?.SongTemplate.GetDarkColor() ?? SongExtensions.DefaultDarkColor));
    }

    public void GameStreakColorsChanged(GameStreakColors colors) => Shader.SetGlobal(StreakColorId, Saturate(colors.glowColor));

    /// <summary>Makes a mixed colour more saturated. Without this, lights would turn grey half way between two opposite colours.</summary>
    static Color Saturate(Color color)
    {
        // Subtracting 60% of the weakest channel keeps some of the colour's paleness. For (0.6,
        // 0.5, 0.4), least is 0.24 and the scale is 1 / 0.36, which gives about (1, 0.72, 0.44).
        float least = Math.Min(color.R, Math.Min(color.G, color.B)) * 0.6f, most = Math.Max(color.R, Math.Max(color.G, color.B));
        // The lower limit prevents a division by zero for black.
        var scale = 1 / Math.Max(most - least, 0.05f);
        return new((color.R - least) * scale, (color.G - least) * scale, (color.B - least) * scale);
    }

    public void VisualIntensityChanged(int intensityLevel, bool instant)
    {
        targetIntensity = intensityLevel;
        if (instant) intensity = intensityLevel;
    }
}
