/*
 * Holds the state of one play: the chart or song, the window of valid beats, the copied notes and
 * the multipliers that vary over the song. SetupWithBeatmap and SetupWithSong store their inputs
 * and then call Refresh, which derives everything else from them. Notes are copied and simplified
 * by CreatePlayableNote, so the chart stays unchanged. The remaining methods only read this state
 * and answer questions about a beat, a song time or a number of stars.
 */
namespace Kestrine.Play.Charts;

/// <summary>The beatmap of the current play: copies of the chart's notes and curves, with all changes that apply to this play.</summary>
public sealed partial class BeatmapInstance(ConfigHandle<GameConfig> gameConfigHandle)
{
    public sealed class StarMilestoneData(ScoringStarMilestone milestone)
    {
        public ScoringStarMilestone ScoringStarMilestone { get; } = milestone;
        public ScoreTypeDictionary<float> ThresholdModifierForScoreType { get; } = new();
    }

    /// <summary>A note may lie up to this many beats before or after the song.</summary>
    const float MaxError = 0.1f;

    /// <summary>
    /// SetupWithSong leaves this as it is, while SetupWithBeatmap replaces it, with no
    /// simplification if none is given.
    /// </summary>
    BeatmapInstanceSetup setup = new();

    public BeatmapTemplate? BeatmapTemplate { get; private set; }
    public SongTemplate? SongTemplate { get; private set; }
    public BeatmapOverrideTemplate? ActiveOverrideTemplate { get; private set; }
    /// <summary>
    /// Refresh empties and refills this same list, so a caller that keeps a reference sees the new
    /// notes. The multiplier lists and the star dictionary are replaced by new objects instead.
    /// </summary>
    public List<InteractionData> InteractionData { get; } = [];
    /// <summary>The chart's own records of visual impacts, not copies.</summary>
    public List<BeatmapVisualImpactBeatTemplate> VisualImpacts { get; } = [];
    /// <summary>
    /// The entries must be in ascending order of BeatIndex, since the lookup takes the first match
    /// from the end. The same holds for MaxHitTimeOffsetMultipliers.
    /// </summary>
    public List<BeatmapNumBeatsInHeightMultiplier> NumBeatsInHeightMultipliers { get; private set; } = [];
    public List<BeatmapMaxHitTimeOffsetMultiplier> MaxHitTimeOffsetMultipliers { get; private set; } = [];
    public Dictionary<int, StarMilestoneData> StarMilestoneDataForStarIndex { get; private set; } = [];
    public float BeatmapStartIndex { get; private set; }
    public float BeatmapEndIndex { get; private set; }
    public float BeatmapMusicStartTime { get; private set; }
    public Color SongBaseColor { get; private set; }

    public uint? Id => BeatmapTemplate?.id;
    public int NumLanes => BeatmapTemplate == null ? 1 : BeatmapTemplate.GetMaxNumLanes();
    public float BeatmapEndTime => BeatmapEndIndex * BeatIndexToSeconds;
    /// <summary>
    /// At 120 BPM a beat lasts 60 / 120 = 0.5 seconds. Without a positive tempo the result is 0,
    /// which avoids a division by zero here.
    /// </summary>
    public float BeatIndexToSeconds => BPM is > 0 and var bpm ? 60 / bpm : 0;
    public float SecondsToBeatIndex => BPM / 60;
    /// <summary>
    /// The chart's song takes precedence, and SongTemplate counts only while no chart is set.
    /// </summary>
    float BPM => (BeatmapTemplate == null ? SongTemplate : BeatmapTemplate.Song)?.BPM ?? 0;

    public void SetupWithBeatmap(BeatmapTemplate? beatmapTemplate, BeatmapOverrideTemplate? activeOverrideTemplate = null,
        BeatmapInstanceSetup? beatmapInstanceSetup = null)
    {
        BeatmapTemplate = beatmapTemplate;
        ActiveOverrideTemplate = activeOverrideTemplate;
        setup = beatmapInstanceSetup ?? new();
        // Without a chart, SongTemplate and SongBaseColor keep their previous values.
        if (beatmapTemplate != null)
        {
            SongTemplate = beatmapTemplate.Song;
            SongBaseColor = SongTemplate.GetBaseColor();
        }
        Refresh();
    }

    public void SetupWithSong(SongTemplate? songTemplate)
    {
        SongTemplate = songTemplate;
        // The chart must be cleared before Refresh, or its song would still supply the tempo and
        // its notes the end of the window.
        BeatmapTemplate = null;
        ActiveOverrideTemplate = null;
        Refresh();
    }

    /// <summary>Copies the chart's notes and curves again.</summary>
    public void Refresh()
    {
        // The window must be set before the notes are filtered, because TestIndexWithinClip reads
        // it. Its end is the latest end of any note, not the end of the last note: if a hold ends
        // on beat 40 and the final tap is on 38, it is 40. Without a chart the window has no
        // practical end.
        BeatmapStartIndex = 0;
        BeatmapMusicStartTime = 0;
        BeatmapEndIndex = BeatmapTemplate == null ? float.MaxValue : BeatmapTemplate.GetInteractionData().GetLastInteractionOffset();
        SetupModifiersAndStars();
        InteractionData.Clear();
        foreach (var chartNote in BeatmapTemplate.GetInteractionData())
            if (TestIndexWithinClip((float)chartNote.GetStartBeatIndex()) && TestIndexWithinClip((float)chartNote.GetEndBeatIndex()))
                InteractionData.Add(CreatePlayableNote(chartNote));
        VisualImpacts.Clear();
        VisualImpacts.AddRange(BeatmapTemplate.GetVisualImpacts());
    }

    /// <summary>
    /// Both ends are inclusive, with a tolerance of 0.1 beats. For a window from 0 to 64, beat
    /// -0.05 passes and beat -0.2 doesn't.
    /// </summary>
    public bool TestIndexWithinClip(float index) => BeatmapStartIndex - MaxError <= index && index - BeatmapEndIndex <= MaxError;

    public bool TestIndexWithinClip(float start, float end) => TestIndexWithinClip(start) && TestIndexWithinClip(end);

    /// <summary>
    /// The start is compared in seconds and the end in beats. At 120 BPM with a music start of 0,
    /// the tolerance of 0.1 at the start therefore reaches back to about beat -0.2.
    /// </summary>
    public bool TestIndexWithinMusic(float index) =>
        index * BeatIndexToSeconds - BeatmapMusicStartTime >= -MaxError && index - BeatmapEndIndex <= MaxError;

    public bool TestIndexWithinMusic(float start, float end) => TestIndexWithinMusic(start) && TestIndexWithinMusic(end);

    public float GetTimeToTravelBetweenVisibleAndPerfectModifier(double songTime) =>
        GetTimeToTravelBetweenVisibleAndPerfectModifier(songTime / BeatIndexToSeconds, NumBeatsInHeightMultipliers);

    public float GetTimeToTravelBetweenVisibleAndPerfectModifierForBeatIndex(float beatIndex) =>
        GetTimeToTravelBetweenVisibleAndPerfectModifier(beatIndex, NumBeatsInHeightMultipliers);

    /// <summary>
    /// The multipliers form steps without interpolation: the last entry at or before the beat
    /// applies. With 0.8 from beat 0 and 1.5 from beat 16, beat 10 gives 0.8 and beat 16 gives 1.5.
    /// Before the first entry, or with an empty list, the result is the neutral 1.
    /// </summary>
    static float GetTimeToTravelBetweenVisibleAndPerfectModifier(double beat, List<BeatmapNumBeatsInHeightMultiplier> curve)
    {
        for (var i = curve.Count - 1; i >= 0; i--)
            if (beat >= curve[i].BeatIndex) return curve[i].Multiplier;
        return 1;
    }

    public float GetTapAreaModifier(double songTime) => GetTapAreaModifierForBeatIndex(songTime / BeatIndexToSeconds);

    /// <summary>
    /// Follows the same step rule, but reads the hit-time multipliers.
    /// </summary>
    public float GetTapAreaModifierForBeatIndex(double beat)
    {
        for (var i = MaxHitTimeOffsetMultipliers.Count - 1; i >= 0; i--)
            if (beat >= MaxHitTimeOffsetMultipliers[i].BeatIndex) return MaxHitTimeOffsetMultipliers[i].Multiplier;
        return 1;
    }

    /// <summary>Returns the factor that lengthens or shortens a judgement's time window after this many stars have been reached.</summary>
    public float GetTargetOffsetMultiplier(ScoreType scoreType, int stageIndex) =>
        StarMilestoneDataForStarIndex.TryGetValue(stageIndex, out var star)
        && star.ThresholdModifierForScoreType.TryGetValue(scoreType, out var modifier) ? modifier : 1;

    InteractionData CreatePlayableNote(InteractionData chartNote)
    {
        // The copy comes first, since SetFlickDirection would otherwise remove the flick from the
        // chart for good.
        var note = (InteractionData)chartNote.DeepCopy();
        // Switch holds keep their flick whatever the setup says.
        if (!note.HasFlick() || note.IsSwitchHold()) return note;
        if (note.IsTap() ? setup.ConvertSwipesToTaps : setup.ConvertHoldSwipesToHolds) note.SetFlickDirection(FlickDirection.None);
        return note;
    }
}
