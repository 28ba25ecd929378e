using Gallery.Play;
using Kestrine.Rules.Songs;

namespace Kestrine.Play.Tests;

public sealed class TouchMeasuringTests : PlayedGame, IDisposable
{
    static Model.App.FeatureFlagsConfig Flags => Config.GameConfig.FeatureFlags;

    void IDisposable.Dispose()
    {
        Flags.EnableTouchBugDataLogging = Flags.LogTouchTimestampOffsets = null;
        Dispose();
    }

    [Fact]
    public void Where_a_flag_asks_for_it_a_play_measures_how_old_its_touches_are()
    {
        Flags.EnableTouchBugDataLogging = Flags.LogTouchTimestampOffsets = Flags.ApplyTouchTimestampOffsets;
        Open(Config.SongConfig.Beatmaps[0]);
        Run(new Bot(Play), () => Flow.Result != null);
        TouchBugsAnalyticsData report = Play.Resolve<TouchBugDataRecorder>()!.GenerateAnalyticsData();
        // The bot's touches come between two frames.
        Assert.InRange(report.average_touch_start_timestamp_offset, 0.001, 1 / 60.0);
        Assert.InRange(report.max_touch_start_timestamp_offset, report.average_touch_start_timestamp_offset, 1 / 60.0 + 1e-6);
        Assert.True(report.touch_offset_delta_from_perfect > 0, "Time stamps bring taps closer to perfect.");
    }
}
