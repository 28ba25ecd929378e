using Kestrine.Game.Developer;
using Quillon.Hosting.Contexts;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Game.Tests.Developer;

public sealed class BasicFpsRecorderTests : IDisposable
{
    readonly HeadlessPlatform platform = new();
    readonly BasicFpsRecorder recorder;

    public BasicFpsRecorderTests()
    {
        Engine.Start(platform);
        recorder = new(new SceneObject("Updates").Add<DiVantorBehaviour>());
    }

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
    }

    static void Frames(int count, double length)
    {
        Time.Step = length;
        while (count-- > 0) Engine.Frame();
    }

    [Fact]
    public void Slow_frames_within_one_second_count_as_one_stutter_with_the_length_of_the_slowest_frame()
    {
        Frames(120, 1 / 64.0);
        Assert.Equal((64, 0), (MathF.Round(recorder.Fps), recorder.StutterCount));
        foreach (var length in (double[])[0.04, 0.06, 0.05]) Frames(1, length);
        Assert.Equal((1, 60), (recorder.StutterCount, MathF.Round(recorder.LastStutteredLength * 1000)));
    }

    [Fact]
    public void A_sudden_drop_in_frame_rate_counts_as_a_stutter()
    {
        Frames(129, 1 / 64.0);
        Frames(60, 1 / 60.0);
        Assert.Equal(0, recorder.StutterCount);
        Frames(70, 1 / 32.0);
        Assert.Equal(1, recorder.StutterCount);
    }
}
