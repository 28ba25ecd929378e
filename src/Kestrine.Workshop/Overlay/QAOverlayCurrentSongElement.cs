using Kestrine.Model.Commands;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Play;
using Kestrine.Screens.Home;

namespace Kestrine.Workshop.Overlay;

/// <summary>The song that home shows, and the player's best in it.</summary>
public sealed class QAOverlayCurrentSongElement : QAOverlayElement
{
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly LeaderboardNaming leaderboardNaming = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly GradingSystem gradingSystem = null!;

    TamberText song = null!;
    BeatmapTemplate? shown;

    static DiContainer? Scene => DiSceneContext.Current is { } scene && scene ? scene.Container : null;
    static BeatmapTO? ActiveBeatmapTO => Scene?.Resolve<PlaySongScreenModel>()?.CurrentBeatmapTO;
    static BeatmapTemplate? ActiveBeatmap => ActiveBeatmapTO?.template;

    int MaxScore => GradingSystem.GetAbsoluteMaxScoreForDifficulty(gameConfig, ActiveBeatmap.GetDifficulty());

    protected override void Setup(ToolList controls)
    {
        song = controls.Status();
        var score = controls.NumberField("Score");
        controls.Button("Set score", () =>
        {
            if (!score.TryRead(out var typed)) return;
            if (MaxScore > 0) typed = Math.Min(typed, MaxScore);
            if (typed > 0) SetScore(typed);
        });
        // Songs of either kind have a grade of each rank, under names of their own.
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
        if (ActiveBeatmap != shown) Refresh();
    }

    protected override void Refresh()
    {
        shown = ActiveBeatmap;
        song.SetLocalisedText(ActiveBeatmapTO is { template: { } beatmap } owned
        ? $"{beatmap.idLabel}: {owned.HighestScore?.absoluteScore ?? 0}" : "No song is chosen.");
    }

    void SetGrade(Grade wanted)
    {
        if (ActiveBeatmap is not { } beatmap) return;
        var type = beatmap.GetBeatmapType();
        if (gradingSystem.GetSortedGradesAscending(type).FirstOrDefault(grade => grade.rank == wanted.rank) is not { } grade)
        {
            cheats.Say($"Can't find grade with rank {wanted.rank} for beatmap type {type}");
            return;
        }
        var difficulty = beatmap.GetDifficulty();
        if (Array.Find(grade.requiredScoreFractions, fraction => fraction.Difficulty == difficulty) is { } required && MaxScore > 0)
            SetScore((int)(required.RequiredScoreFraction * MaxScore));
    }

    void SetScore(int score)
    {
        if (ActiveBeatmap is not { } beatmap)
        {
            cheats.Say("No song is chosen.");
            return;
        }
        Cheat(CheatType.SongScore, (int)beatmap.id, score);
        Scene?.Resolve<PlaySongScreenController>()?.SetSong(beatmap, SongSelectSourceType.SongCollection, playAudio: true);
        var (name, type) = (leaderboardNaming.GetBeatmapLeaderboardName(beatmap), beatmap.GetBeatmapType());
        if (ActiveBeatmapTO?.HighestScore is { } highest) eventBus.Fire(new HighScoreChangedEvent(beatmap, name, name, highest));
        eventBus.Fire(new HighScoreChangedEvent(null, leaderboardNaming.GetGlobalLeaderboardName(type),
            leaderboardNaming.GetGlobalFriendLeaderboardName(type), userBeatmaps.CalculateTotalSongsScore(type)));
        Refresh();
        if (userTransactions.GetUnseenSteps<VenueUnlockedTransactionStep>().Any()) FlushAndRestart();
    }
}
