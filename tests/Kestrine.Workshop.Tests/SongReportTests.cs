using System.Text.Json;
using Kestrine.Game.Start;
using Kestrine.Rules.Play;
using Kestrine.Screens.Play;
using Vantor;

namespace Kestrine.Workshop.Tests;

public sealed class SongReportTests : ToolsTest
{
    [Fact]
    public void A_report_of_frame_rate_and_memory_is_written_after_a_song()
    {
        var song = Config.SongConfig.Beatmaps.First(static chart => chart.idLabel == "glass_tides-hard");
        var setup = Session<PlaySetups>().Create(song);
        setup.Behaviour = GameSetup.GameBehaviour.AutoStart;
        Session<Signal<GotoRhythmGame_Event>>().Dispatch(new(setup));
        Until(static () => GameAutoRunner.ResolveFromRhythmGameContext<GameController>() is { } game && game && game.SongTime > 1);
        LeaveForHome();
        var path = Path.Combine(Engine.Platform.DataFolder, "Performance", "glass_tides-hard.json");
        Until(() => File.Exists(path) && FileInUse.Read(path).Count('\n') == 2);
        var reports = File.ReadAllLines(path).Select(static line => JsonDocument.Parse(line).RootElement.GetProperty("@perf")).ToArray();
        Assert.Equal(["FPS", "Memory"], reports.Select(static report => report.GetProperty("type").GetString()));
        Assert.InRange(reports[0].GetProperty("averageFPS").GetDouble(), 1, 240);
        Assert.InRange(reports[1].GetProperty("maxManagedMemoryUsed").GetInt64(), 1 << 20, 1L << 33);
    }
}
