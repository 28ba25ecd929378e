/*
 * Sets the score of the song chosen on the home screen. The static properties look the song up in
 * the current scene at each use, so a button acts on the song chosen when it is pressed. Typed
 * scores, grades and "Perfect" all end in SetScore, where WithSong reports a missing song.
 */
using Kestrine.Screens.Menu;

namespace Kestrine.Workshop.Overlay;

/// <summary>A panel for the song on the home screen, and for the player's best result in it.</summary>
public sealed class QAOverlayCurrentSongElement : QAOverlayElement
{
    [Inject] readonly SongScoreCheat scores = null!;
    [Inject] readonly UserTransactions userTransactions = null!;

    TamberText song = null!;
    BeatmapTemplate? shown;

    /// <summary>
    /// Null without a usable scene; the properties below then give null too, and the panel says
    /// that no song is chosen.
    /// </summary>
    static DiContainer? Scene => DiSceneContext.Current is { } scene && scene ? scene.Container : null;
    static BeatmapTO? ActiveBeatmapTO => Scene?.Resolve<PlaySongScreenModel>()?.CurrentBeatmapTO;
    static BeatmapTemplate? ActiveBeatmap => ActiveBeatmapTO?.template;

    int MaxScore => ActiveBeatmap is { } beatmap ? scores.GetHighest(beatmap) : 0;

    protected override void Setup(ToolList controls)
    {
        song = controls.Status();

        var score = controls.NumberField("Score");
        controls.Button("Set score", () =>
        {
            if (!score.TryRead(out var typed)) return;
            // With a maximum of 900, a typed 1000 becomes 900. A maximum of 0 sets no limit, as
            // without a song, which WithSong reports later.
            if (MaxScore > 0) typed = Math.Min(typed, MaxScore);
            if (typed > 0) SetScore(typed);
            else cheats.Say("A score is above 0.");
        });

        // One button per rank: regular and deluxe songs have the same ranks, with different grades.
        foreach (var some in gameConfig.Grades.Where(static grade => grade.rank > 0).DistinctBy(static grade => grade.rank)
            .OrderBy(static grade => grade.rank).Chunk(4))
        {
            var row = controls.Row();
            foreach (var grade in some) row.Button(grade.idLabel, () => SetGrade(grade));
        }
        controls.Button("Perfect", () => SetScore(MaxScore));
    }

    protected override void OnUpdate()
    {
        // Notices another song, but not a new score in the same one, so SetScore calls Refresh
        // itself.
        if (ActiveBeatmap != shown) Refresh();
    }

    protected override void Refresh()
    {
        shown = ActiveBeatmap;
        song.SetLocalisedText(ActiveBeatmapTO is { template: { } beatmap } owned
        ? $"{beatmap.idLabel}: {owned.HighestScore?.absoluteScore ?? 0}" : "No song is chosen.");
    }

    void SetGrade(Grade wanted) => WithSong(beatmap =>
    {
        // Searches by rank, since the button's grade may belong to the other kind of song. Null
        // means that this song lacks the rank.
        if (scores.FindRequired(wanted.rank, beatmap) is { } score) SetScore(score);
        else cheats.Say($"{beatmap.idLabel} has no grade with rank {wanted.rank}");
    });

    void SetScore(int score) => WithSong(beatmap =>
    {
        scores.Set(beatmap, score);
        Refresh();
        // Checked after the score was set, since that can unlock a venue.
        if (userTransactions.GetUnseenSteps<VenueUnlockedTransactionStep>().Any()) FlushAndRestart();
    });

    void WithSong(Action<BeatmapTemplate> act)
    {
        if (ActiveBeatmap is { } beatmap) act(beatmap);
        else cheats.Say("No song is chosen.");
    }
}
