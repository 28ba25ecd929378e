using Kestrine.Workshop.Performance;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Workshop.Tests;

public sealed class PerformanceRunnerTests : ToolsTest
{
    [Fact]
    public void A_performance_run_plays_and_reports_each_song_and_then_quits_the_game()
    {
        PerformanceRunner runner = new([Config.SongConfig.Beatmaps.First(static chart => chart.idLabel == "glass_tides-easy")]);
        runner.Start();
        Until(static () => Texts<PerformanceRunnerIntroScreen>().Contains("Starting test in 5s"));
        Assert.Contains("Test 1/1", Texts<PerformanceRunnerIntroScreen>());
        Until(() => !runner.Running);
        Assert.Null(runner.Failure);
        Assert.True(File.Exists(Path.Combine(Engine.Platform.DataFolder, "Performance", "glass_tides-easy.json")));

        Until(static () => Texts<PerformanceRunnerCompleteScreen>().Any(static text => text.StartsWith("Quitting In ")));
        var platform = (HeadlessPlatform)Engine.Platform;
        Assert.False(platform.HasQuit);
        Until(() => platform.HasQuit);
    }

    static string[] Texts<T>() where T : Component => SceneObject.FindAll<T>() is [var shown, ..]
        ? [.. shown.GetAllInChildren<TextLabel>().Select(static label => label.Text)] : [];
}
