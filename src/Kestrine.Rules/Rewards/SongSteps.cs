/*
 * Records what happens to a player's songs as transaction steps: added, removed, disabled, enabled
 * again, bought as featured songs, or played to a new grade. The data is kept in StepTO, and the
 * properties fall back to null, 0, false or an empty list without it. Steps about songs that may
 * leave the game are built from ids, so the ids stay readable when the templates are gone. The
 * removed and disabled steps stay owed until they are seen.
 */
namespace Kestrine.Rules.Rewards;

public sealed class SongAddedTransactionStep : AnnouncedTransactionStep<SongAddedTransactionStep, SongAddedTransactionStepTO>
{
    public SongAddedTransactionStep() { }
    /// <summary>
    /// The beatmap must not be null, as its Root is read to create the TO.
    /// </summary>
    public SongAddedTransactionStep(BeatmapTemplate beatmap) => StepTO = new(beatmap.Root) { song = beatmap };

    public BeatmapTemplate? Beatmap => StepTO?.song;

    /// <summary>The box from which the song appears.</summary>
    public GachaBoxVisual? GachaBoxVisual
    {
        get => StepTO?.openingVisual;
        set
        {
            // Without a StepTO there is nowhere to keep the visual, so the value is dropped
            // silently and the getter goes on returning null.
            if (StepTO != null) StepTO.openingVisual = value;
        }
    }

    /// <summary>
    /// Passes 0 as the last argument if the step has no song; the event isn't skipped.
    /// </summary>
    public override void SendAnalytic(Transaction parent, IMorvicAnalytics analytics) =>
        TrackCollected(parent, analytics, "Song", Beatmap?.id ?? 0);

    public override string ToString() => $"SongAddedTransactionStep id: {Beatmap?.idLabel ?? "{no song}"}";
}

/// <summary>A song was removed from the game, and so from the player's collection. The player may claim a compensation for it.</summary>
public sealed class SongRemovedTransactionStep : AnnouncedTransactionStep<SongRemovedTransactionStep, SongRemovedTransactionStepTO>
{
    public SongRemovedTransactionStep() { }
    public SongRemovedTransactionStep(TesselRoot root, uint? beatmapId) => StepTO = new(root) { song_id = beatmapId };

    public BeatmapTemplate? Beatmap => StepTO?.song;
    /// <summary>
    /// Comes from the stored id, so it still names the song when Beatmap is null. It is 0 if no id
    /// was stored.
    /// </summary>
    public uint BeatmapId => StepTO?.song_id ?? 0;
    /// <summary>
    /// Doesn't look at Beatmap, since a removed song may have no template and the compensation is
    /// still owed.
    /// </summary>
    public override bool StillOwes => !Seen;

    public override void SendAnalytic(Transaction parent, IMorvicAnalytics analytics) =>
        TrackCollected(parent, analytics, "Song", Beatmap?.id ?? 0);

    public override string ToString() => $"SongRemovedTransactionStep id: {Beatmap?.idLabel ?? "{no beatmap}"}";
}

/// <summary>Some of the player's songs were disabled. The player may claim a compensation for them.</summary>
public sealed class SongsDisabledTransactionStep : AnnouncedTransactionStep<SongsDisabledTransactionStep, SongsDisabledTransactionStepTO>
{
    public SongsDisabledTransactionStep() { }
    /// <summary>
    /// OfType drops the null ids and keeps order and duplicates: 5, null, 8, 5 is stored as 5, 8,
    /// 5.
    /// </summary>
    public SongsDisabledTransactionStep(TesselRoot root, IEnumerable<uint?> beatmapIds) =>
        StepTO = new(root) { songs_id = [.. beatmapIds.OfType<uint>()] };

    /// <summary>The disabled songs, without those that have been removed from the game since.</summary>
    public List<BeatmapTemplate> Beatmaps => StepTO?.songs.FindAll(static beatmap => beatmap != null) ?? [];
    /// <summary>
    /// Holds the ids of songs without a template too, so it can be longer than Beatmaps, and the
    /// same index may mean different songs in the two lists.
    /// </summary>
    public List<uint> BeatmapIds => StepTO?.songs_id ?? [];
    public override bool StillOwes => !Seen;

    /// <summary>
    /// Counts only songs that still have a template: with three stored ids and one song gone, it
    /// prints 2.
    /// </summary>
    public override string ToString() => $"SongsDisabledTransactionStep, count: {Beatmaps.Count}";
}

public sealed class SongsReenabledTransactionStep : AnnouncedTransactionStep<SongsReenabledTransactionStep, SongsReenabledTransactionStepTO>
{
    public SongsReenabledTransactionStep() { }
    /// <summary>
    /// Null ids are dropped before storing, as in SongsDisabledTransactionStep.
    /// </summary>
    public SongsReenabledTransactionStep(TesselRoot root, IEnumerable<uint?> beatmapIds) =>
        StepTO = new(root) { songs_id = [.. beatmapIds.OfType<uint>()] };

    /// <summary>The songs that are enabled again, without those that have been removed from the game since.</summary>
    public List<BeatmapTemplate> Beatmaps => StepTO?.songs.FindAll(static beatmap => beatmap != null) ?? [];
    public List<uint> BeatmapIds => StepTO?.songs_id ?? [];

    public override string ToString() => $"SongsReenabledTransactionStep, count: {Beatmaps.Count}";
}

/// <summary>The featured songs that the player has bought. Without any songs, nothing is stored.</summary>
public sealed class FeaturedSongTransactionStep : AnnouncedTransactionStep<FeaturedSongTransactionStep, FeaturedSongTransactionStepTO>
{
    public FeaturedSongTransactionStep() { }

    /// <summary>
    /// Null and an empty list are both accepted and leave StepTO unset by this constructor. The
    /// check must come first because the root is taken from the first beatmap. The songs are copied
    /// into a new array, so later changes to the caller's list don't reach the step.
    /// </summary>
    public FeaturedSongTransactionStep(IReadOnlyList<BeatmapTemplate>? beatmaps)
    {
        if (beatmaps is { Count: > 0 }) StepTO = new(beatmaps[0].Root) { reward = [.. beatmaps] };
    }

    public BeatmapTemplate[]? BeatmapSelection => StepTO?.reward;

    /// <summary>
    /// Null both without a StepTO and with an empty selection.
    /// </summary>
    public BeatmapTemplate? GetFirstBeatmap() => BeatmapSelection?.FirstOrDefault();
    /// <summary>
    /// Returns the text "{null}" if there is no first song, so it suits logs but must not be used
    /// to look up a song.
    /// </summary>
    public string GetFirstBeatmapId() => GetFirstBeatmap()?.idLabel ?? "{null}";

    public override string ToString() => $"FeaturedSongTransactionStep first beatmap: {GetFirstBeatmapId()}";
}

public sealed class GradeAchievedTransactionStep : TransactionStepWithTO<GradeAchievedTransactionStepTO>
{
    public GradeAchievedTransactionStep() { }
    /// <summary>
    /// Either grade may be null. The new grade is stored as an object and the old one only by its
    /// id, so GradeBefore relies on the TO to supply the grade for that id.
    /// </summary>
    public GradeAchievedTransactionStep(BeatmapTemplate beatmap, Grade? oldGrade, Grade? newGrade, bool isPerfectGrade) =>
        StepTO = new(beatmap.Root) { song = beatmap, grade = newGrade, oldGrade_id = oldGrade?.id, isPerfectGrade = isPerfectGrade };

    public BeatmapTemplate? BeatmapTemplate => StepTO?.song;
    public Grade? GradeBefore => StepTO?.oldGrade;
    public Grade? GradeAfter => StepTO?.grade;
    /// <summary>
    /// False can also mean that there is no StepTO.
    /// </summary>
    public bool IsPerfectGrade => StepTO?.isPerfectGrade ?? false;
}
