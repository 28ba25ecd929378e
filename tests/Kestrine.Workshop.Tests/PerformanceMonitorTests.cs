using Kestrine.Game.Developer;
using Kestrine.Workshop.Performance;
using Quillon.UI.Console;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Workshop.Tests;

public sealed class PerformanceMonitorTests : ToolsTest
{
    [Fact]
    public void The_frame_rate_is_shown_while_it_is_low_or_permanently_if_requested()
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
        // In this view, custom text wouldn't be visible.
        Assert.Null(monitor.TryGetCustomTextWriter());
    }

    [Theory]
    [InlineData(40, ThermalState.Good)]
    [InlineData(75, ThermalState.Fair)]
    [InlineData(80, ThermalState.Serious)]
    [InlineData(99, ThermalState.Critical)]
    public void The_worst_sensor_determines_the_thermal_state(int degrees, ThermalState expected)
    {
        using HeadlessPlatform folder = new();
        Assert.Equal(ThermalState.Unknown, ThermalStateInfo.GetThermalState(Path.Combine(folder.DataFolder, "none")));
        Write(0, degrees, ("active", 30), ("passive", 80), ("critical", 95));
        Write(1, 20, ("passive", 90));
        Write(2, 120);
        Assert.Equal(expected, ThermalStateInfo.GetThermalState(folder.DataFolder));

        void Write(int zone, int temperature, params (string Type, int Degrees)[] limits)
        {
            var path = Directory.CreateDirectory(Path.Combine(folder.DataFolder, "thermal_zone" + zone)).FullName;
            File.WriteAllText(Path.Combine(path, "temp"), temperature + "000\n");
            foreach (var (i, limit) in limits.Index())
            {
                File.WriteAllText(Path.Combine(path, $"trip_point_{i}_type"), limit.Type + "\n");
                File.WriteAllText(Path.Combine(path, $"trip_point_{i}_temp"), limit.Degrees + "000\n");
            }
        }
    }

    static string[] FindTexts() => SceneObject.FindAll<PerformanceMonitorUI>() is [var shown, ..]
        ? [.. shown.GetAllInChildren<TextLabel>().Select(static label => label.Text)] : [];
}
