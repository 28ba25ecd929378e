using Kestrine.Screens.Play;

namespace Kestrine.Play.Tests;

public sealed class SongListResultsTests : PlayedGame
{
    static BeatmapTemplate Chart => Config.SongConfig.Beatmaps[0];

    /// <summary>As after a restart of the game.</summary>
    static SongListResults Read() => new(Config.GameConfig, Session.Resolve<FeatureFlags>()!, Session.Resolve<GradingSystem>()!, Settings);

    static GameResultPlayerData Record(int score) => Read().Record(new()
    {
        GameSetup = new(), Beatmap = Chart, ResultType = SongResultType.TotallyComplete, ScoreTypeCounts = new(), InteractionTypeCounts = new(),
        ScoreForInteractions = score, ScoreForStages = 0, AbsoluteMaxScoreForStages = 0, CheckpointReached = 1, MaxStreak = 7, MaxStreakMultiplier = 1,
    });

    [Fact]
    public void Only_what_is_better_than_ever_before_is_a_new_best()
    {
        Assert.True(Record(500).IsNewHighScore());
        Assert.False(Record(400).IsNewHighScore());
        Assert.False(Record(500).IsNewHighScore());
        var best = Record(600);
        Assert.True(best.IsNewHighScore());

        var kept = Read().CreateGameSetup(Chart).BeatmapTO!;
        Assert.Equal((best.Score.absoluteScore, 4, 7), (kept.HighestScore!.absoluteScore, kept.PlayedCount, kept.HighestStreak));
        Assert.Null(Read().CreateGameSetup(Config.SongConfig.Beatmaps[1]).BeatmapTO!.HighestScore);
    }

    [Fact]
    public void Who_cant_be_remembered_is_told_and_the_next_save_tries_again()
    {
        Assert.False(Record(100).IsUnsaved);
        var blocked = Path.Combine(platform.DataFolder, "prefs.json.new");
        Directory.CreateDirectory(blocked);
        Assert.True(Record(200).IsUnsaved);
        Directory.Delete(blocked);
        Assert.True(Settings.ForceSave());
    }

    [Fact]
    public void Results_that_cannot_be_read_begin_anew()
    {
        Settings.SongListResults.Value = "no results";
        Assert.True(Record(100).IsNewHighScore());
        Assert.False(Record(100).IsNewHighScore());
    }
}
