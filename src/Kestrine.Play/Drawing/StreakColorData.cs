/*
 * Gathers the look and the scoring values of one streak step from several optional sources.
 * Colours are built in layers: defaults from the config or the constants, then the milestone's
 * base colour, then the colours of the track skin or the song. EnsureInitColors lays down the
 * first layer, and the members that read or change colours call it first, so that even a default
 * struct, whose constructor never ran, has its colours filled in.
 */
namespace Kestrine.Play.Drawing;

/// <summary>
/// A step of the streak, with its colours and its milestone. The step before the first milestone has colours, but no milestone.
/// </summary>
public struct StreakColorData
{
    public static readonly Color DefaultBaseColor = Color.White, DefaultGlowColor = Color.Black, DefaultPerfectBarColor = Color.White;
    public static readonly Color DefaultPerfectTextColor = Color.Black, DefaultPerfectInvertTextColor = Color.White;
    public static readonly Color DefaultVFXColor = Color.White, DefaultWhizzbangColor = Color.White, DefaultSpeakerConeColor = Color.White;
    public static readonly Color DefaultScoreColor = Color.White, DefaultUIStageColor = Color.White;

    ScoringStreakMilestone? milestone;
    SongStreakColorTemplate? songSetup;
    readonly RhythmGameVisualStreakTemplate? rhythmGameVisualStreakTemplate;
    readonly LiveOpsTrackSkinTemplate? liveOpsTrackSkinTemplate;
    readonly TopOfFunnelConfigTemplate? config;
    GameStreakColors colors;
    /// <summary>
    /// False in a default struct, which makes the first use of the colours fill them in.
    /// </summary>
    bool hasInitedColors;

    public StreakColorData(int streakMilestoneIndex, BeatmapTemplate? beatmapTemplate, LiveOpsTrackSkinTemplate? trackSkinTemplate,
        RhythmGameVisualStreakTemplate[]? rhythmGameVisualStreakTemplates,
        RhythmGameVisualStreakTemplate? defaultRhythmGameVisualStreakTemplate,
        ScoringStreakMilestone[]? milestones, TopOfFunnelConfigTemplate config)
    {
        this.config = config;
        liveOpsTrackSkinTemplate = trackSkinTemplate;
        // Comparing with the length of a null array gives false, so a missing array and an index
        // out of range both lead to the default template.
        var hasVisuals = streakMilestoneIndex >= 0 && streakMilestoneIndex < rhythmGameVisualStreakTemplates?.Length;
        rhythmGameVisualStreakTemplate = hasVisuals
            ? rhythmGameVisualStreakTemplates![streakMilestoneIndex] : defaultRhythmGameVisualStreakTemplate;
        // Has to follow the assignments of the config and the skin, because the default colours
        // depend on both.
        EnsureInitColors();
        if (streakMilestoneIndex >= 0 && streakMilestoneIndex < milestones?.Length) SetMilestone(milestones[streakMilestoneIndex]);

        // Index -1 is the step before the first milestone and still gets song colours. Lower
        // indices, or a missing beatmap, stop here, even if the skin has a StreakConfig.
        if (streakMilestoneIndex < -1 || beatmapTemplate == null) return;
        var entries = trackSkinTemplate is { StreakConfig.Length: > 0 } ? trackSkinTemplate.StreakConfig
            : beatmapTemplate.Song?.StreakConfig ?? [];
        // Unless the visual template sets the entry, it is one above the milestone's index, as
        // entry 0 belongs to the step before the first milestone. With 3 entries, index -1 gives
        // 0, index 1 gives 2 and index 5 also gives 2, so the last entry repeats. With no entries
        // the result is -1, which the next check rejects.
        var entry = rhythmGameVisualStreakTemplate?.songColorIndexToUse ?? Math.Min(streakMilestoneIndex + 1, entries.Length - 1);
        if (entry >= 0 && entry < entries.Length) SetSongSetup(entries[entry]);
    }

    public readonly int StreakCount => (int)(milestone?.StreakCount ?? 0);
    public readonly float ScoreMultiplier => milestone?.ScoreMultiplier ?? 1;
    public readonly float StreakMilestoneSizeExaggeration => milestone?.StreakMilestoneSizeExaggeration ?? 0;
    public readonly bool ShowStreakText => milestone?.ShowStreakText ?? true;
    public readonly bool ShowStreakAsFull => milestone?.ShowStreakAsFull ?? false;
    public readonly AudioEvent? AudioEvent => milestone?.ActivationAudio;
    public readonly int VisualIntensityLevel => rhythmGameVisualStreakTemplate?.visualIntensityLevel ?? 0;

    public readonly bool HasMilestoneData() => milestone != null;
    public readonly bool HasData() => milestone != null || songSetup != null;
    /// <summary>Whether this is the step before the first milestone.</summary>
    public readonly bool IsFirstMilestone() => milestone == null;
    /// <summary>
    /// If the skin forbids tinting, the bar keeps DefaultPerfectBarColor: EnsureInitColors then
    /// ignores the config's colour and SetSongSetup the song's.
    /// </summary>
    public readonly bool CanTintPerfectBarColor() => liveOpsTrackSkinTemplate?.perfectBarTintable ?? true;

    public GameStreakColors Colors
    {
        get
        {
            EnsureInitColors();
            return colors;
        }
    }

    public Color GetBaseColor() => Colors.baseColor;
    public Color GetGlowColor() => Colors.glowColor;
    public Color GetPerfectBarColor() => Colors.perfectBarColor;
    public Color GetPerfectBarTextColor() => Colors.perfectBarTextColor;
    public Color GetVFXColor() => Colors.vfxColor;
    public Color GetWhizzbangColor() => Colors.whizzbangColor;
    public Color GetSpeakerConeColor() => Colors.speakerConeColor;
    public Color GetScoreColor() => Colors.scoreColor;
    public Color GetUIStageColor() => Colors.uiStageColor;
    public bool GetInverted() => Colors.inverted;

    /// <summary>
    /// Compares colours only: steps with different milestones or multipliers can be equal.
    /// </summary>
    public bool IsEqualTo(StreakColorData other) => Colors.IsEqualTo(other.Colors);

    /// <summary>Sets the milestone and its base colour, which is white if none is configured.</summary>
    public void SetMilestone(ScoringStreakMilestone? milestoneIn)
    {
        // Without this call, a later first read would put the defaults over the base colour set
        // below.
        EnsureInitColors();
        milestone = milestoneIn;
        // The config's colours stand in only for a missing milestone. A milestone without colours
        // of its own gets white.
        var template = milestoneIn == null ? config?.DefaultStreakColors : milestoneIn.MilestoneColors;
        colors.baseColor = template?.BaseColor.ToColor() ?? Color.White;
    }

    /// <summary>Sets the song's colours. Those that the song doesn't define stay as they are.</summary>
    public void SetSongSetup(SongStreakColorTemplate? songSetupIn)
    {
        EnsureInitColors();
        songSetup = songSetupIn;
        // A null setup is stored, but the colours of an earlier setup stay.
        if (songSetupIn == null) return;

        Replace(ref colors.glowColor, songSetupIn.GlowColor);
        if (CanTintPerfectBarColor()) Replace(ref colors.perfectBarColor, songSetupIn.PerfectBarColor);
        // Unlike the colours, this flag has no undefined state, so each setup overwrites it. The
        // text colour follows from it and comes from the defaults, not from the song.
        colors.inverted = songSetupIn.InvertPerfectBar;
        var defaults = config?.DefaultSongStreakColors;
        colors.perfectBarTextColor = colors.inverted
            ? defaults?.DefaultPerfectTextInvertColor.ToColor() ?? DefaultPerfectInvertTextColor
            : defaults?.DefaultPerfectTextColor.ToColor() ?? DefaultPerfectTextColor;

        Replace(ref colors.vfxColor, songSetupIn.VFXColor);
        Replace(ref colors.whizzbangColor, songSetupIn.WhizzbangColor);
        Replace(ref colors.speakerConeColor, songSetupIn.SpeakerConeColor);
        Replace(ref colors.scoreColor, songSetupIn.ScoreColor);
        Replace(ref colors.uiStageColor, songSetupIn.UIStageColor);
    }

    public void Clear()
    {
        milestone = null;
        songSetup = null;
        // Resetting the flag makes the next call rebuild the defaults. The config, the skin and
        // the visual template stay, so VisualIntensityLevel doesn't change.
        hasInitedColors = false;
        EnsureInitColors();
    }

    public override readonly string ToString() => $"[ StreakColorData  milestone ={milestone}, songSetup ={songSetup} ]";

    void EnsureInitColors()
    {
        if (hasInitedColors) return;
        hasInitedColors = true;

        var defaults = config?.DefaultSongStreakColors;
        colors = defaults == null
            ? new()
            {
                baseColor = DefaultBaseColor, glowColor = DefaultGlowColor, perfectBarColor = DefaultPerfectBarColor,
                perfectBarTextColor = DefaultPerfectTextColor, vfxColor = DefaultVFXColor, whizzbangColor = DefaultWhizzbangColor,
                speakerConeColor = DefaultSpeakerConeColor, scoreColor = DefaultScoreColor, uiStageColor = DefaultUIStageColor,
            }
            : new()
            {
                baseColor = defaults.DefaultBaseColor.ToColor(), glowColor = defaults.DefaultGlowColor.ToColor(),
                perfectBarColor = CanTintPerfectBarColor() ? defaults.DefaultPerfectBarColor.ToColor() : DefaultPerfectBarColor,
                perfectBarTextColor = defaults.DefaultPerfectTextColor.ToColor(), vfxColor = defaults.DefaultVFXColor.ToColor(),
                whizzbangColor = defaults.DefaultWhizzbangColor.ToColor(), speakerConeColor = defaults.DefaultSpeakerConeColor.ToColor(),
                scoreColor = defaults.DefaultScoreColor.ToColor(), uiStageColor = defaults.DefaultUIStageColor.ToColor(),
            };
    }

    static void Replace(ref Color color, string text)
    {
        if (!string.IsNullOrEmpty(text)) color = text.ToColor();
    }

    /// <summary>
    /// An alpha of 0 counts as undefined here, so a fully transparent colour can't be set this way.
    /// </summary>
    static void Replace(ref Color color, int packed)
    {
        var replacement = ColourUtils.ToColour(packed);
        if (replacement.A > 0) color = replacement;
    }
}
