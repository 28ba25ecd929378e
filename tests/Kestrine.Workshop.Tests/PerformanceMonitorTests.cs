using Kestrine.Game.Developer;
using Quillon.UI.Console;
using Vantor;
using Vantor.UI;

namespace Kestrine.Workshop.Tests;

public sealed class PerformanceMonitorTests : ToolsTest
{
    [Fact]
    public void The_frame_rate_shows_when_it_is_bad_or_somebody_wants_it()
    {
        var monitor = Session<PerformanceMonitor>();
        Assert.True(ZephConsole.ActivateMenu("Performance/Frame rate when it is bad"));
        Until(static () => Time.Unscaled > 3);
        Until(() => !monitor.Showing);
        Time.Step = 0.05;
        Until(() => monitor.Showing && FindTexts().Contains("50ms"));
        Time.Step = 1 / 60.0;
        Until(() => !monitor.Showing);
        Assert.Empty(FindTexts());

        monitor.Toggle();
        Frames(200);
        Assert.True(monitor.Showing);
        Assert.Matches(@"^\d+\.\d$", Assert.Single(FindTexts()));
        // Nobody would see it.
        Assert.Null(monitor.TryGetCustomTextWriter());
    }

    static string[] FindTexts() => SceneObject.FindAll<PerformanceMonitorUI>() is [var shown, ..]
        ? [.. shown.GetAllInChildren<TextLabel>().Select(static label => label.Text)] : [];
}
