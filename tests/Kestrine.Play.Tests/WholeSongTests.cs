using Gallery.Play;
using Kestrine.Rules.Songs;

namespace Kestrine.Play.Tests;

public sealed class WholeSongTests : PlayedGame
{
    public static TheoryData<string> Charts => [.. Config.SongConfig.Beatmaps.Select(beatmap => beatmap.idLabel)];

    [Theory]
    [MemberData(nameof(Charts))]
    public void A_perfect_player_gets_the_predicted_score(string chart)
    {
        BeatmapTemplate beatmap = Config.SongConfig.Beatmaps.First(beatmap => beatmap.idLabel == chart);
        Open(beatmap);
        Run(new Bot(Play), () => Flow.Result != null);
        Assert.Equal(SongResultType.TotallyComplete, Flow.Result!.ResultType);
        Assert.Equal(beatmap.GetMaxScore(), Flow.Result.ScoreForInteractions);
        Assert.Equal(beatmap.GetNumStars(), Flow.Result.CheckpointReached);
    }
}
