using System.Runtime.CompilerServices;
using Gallery.Play;
using Kestrine.Rules.Songs;

namespace Kestrine.Play.Tests;

public sealed class WholeSongTests : PlayedGame
{
    public static TheoryData<string> Songs => [.. Directory.GetDirectories(Path.Combine(Folder(), "../../content/songs"))
        .Where(folder => Directory.EnumerateFiles(folder, "*.chart").Any()).Select(folder => Path.GetFileName(folder)).Order()];

    static string Folder([CallerFilePath] string file = "") => Path.GetDirectoryName(file)!;

    [Theory]
    [MemberData(nameof(Songs))]
    public void A_perfect_player_gets_the_predicted_score(string song)
    {
        BeatmapTemplate[] charts = [.. Config.SongConfig.Beatmaps.Where(beatmap => beatmap.Song!.idLabel == song)];
        Assert.NotEmpty(charts);
        foreach (BeatmapTemplate chart in charts)
        {
            Open(chart);
            Run(new Bot(Play), () => Flow.Result != null);
            Assert.Equal(SongResultType.TotallyComplete, Flow.Result!.ResultType);
            Assert.Equal((chart.idLabel, chart.GetMaxScore()), (chart.idLabel, Flow.Result.ScoreForInteractions));
            Assert.Equal(chart.GetNumStars(), Flow.Result.CheckpointReached);
        }
    }
}
