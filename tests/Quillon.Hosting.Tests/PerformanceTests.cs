using System.Text;
using Quillon.Hosting.Performance;
using Quillon.Hosting.Performance.Recorders;
using Quillon.Hosting.Performance.Writers;
using Vantor.Graphics;
using Vantor.Platforms;

namespace Quillon.Hosting.Tests;

public sealed class PerformanceTests : EngineTest
{
    sealed class Failing : IWriter
    {
        public Task WriteAsync(List<IRecorderEvent> recorderEvents, Action? onComplete, Dictionary<string, string>? gameData) =>
            throw new IOException("full");
    }

    sealed class Lines(bool outputAllFrames) : FrameRateJsonWriter(outputAllFrames)
    {
        public string Text = "";
        protected override Task ExportJsonAsync(byte[] message, Action? onComplete, string eventName)
        {
            Text += Encoding.UTF8.GetString(message);
            return Task.CompletedTask;
        }
    }

    [Fact]
    public void A_performance_report_is_written_to_its_file_even_if_another_writer_fails()
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        try
        {
            var runner = RunnerComponent.Create(new() { ["build"] = "1", ["event"] = "é\"" }, dontDestroyOnLoad: true);
            FrameRateRecorder recorder = new();
            runner.Add(recorder, [new Failing(), new FrameRateFileWriter(folder + "/", false)]);
            runner.StartEvent("../a b", new() { ["mode"] = "a" });
            Frames(3);
            runner.StopEvent("../a b", new() { ["mode"] = "a", ["more"] = "x" });
            Frames(2);
            Assert.Equal(3, ((FrameBucket)Assert.Single(recorder.Events)).Frames.Count);
            runner.WriteAsync();
            Assert.Equal(0, recorder.EventCount());
            var path = Path.Combine(folder, "___a_b.json");
            var line = "";
            FramesUntil(() => File.Exists(path) && (line = FileInUse.Read(path)).EndsWith('\n'));
            Assert.Contains("\"event\":\"\\u00E9\\\"\",\"build\":\"1\",\"mode\":\"a\"", line);
            Assert.Contains("\"bucket_56_60\":3", line);
        }
        finally { Directory.Delete(folder, true); }
    }

    [Fact]
    public async Task Frames_are_counted_in_buckets_by_frame_rate()
    {
        FrameBucket bucket = new("song", null);
        bucket.Frames.AddRange(Enumerable.Repeat(1 / 60f, 61));
        bucket.Frames.AddRange([1 / 120f, 1 / 250f, 0]);
        Lines lines = new(true);
        await lines.WriteAsync([bucket, new FrameBucket("none", null)], null, null);
        var (song, none) = (lines.Text.Split('\n')[0], lines.Text.Split('\n')[1]);
        Assert.Contains("\"allFrames\":[60,60,", song);
        Assert.Contains("\"bucket_56_60\":61,\"bucket_61_65\":0,\"bucket_66_70\":0,\"bucket_71_120\":1,\"bucket_120_240\":1}}", song);
        Assert.Contains("\"averageFrameTime\":0,\"averageFPS\":null,\"allFrames\":[],\"bucket_0_5\":0", none);
    }

    [Fact]
    public void Counts_with_the_same_name_are_added_up_and_a_timer_that_never_started_measures_0()
    {
        CountRecorder counts = new();
        counts.SetCount("a", 5, null);
        counts.Start("a", null);
        counts.Add("a", 2, null);
        counts.Stop("b", null);
        Assert.Equal([8, -1], counts.Reset().Select(static count => ((CountBucket)count).Count));
        TimerRecorder timers = new();
        timers.Stop("never started", null);
        Assert.Equal((1, 0), (((TimerBucket)timers.Events[0]).Count, ((TimerBucket)timers.Events[0]).TotalMs));
    }

    [Fact]
    public void Camera_movement_and_battery_level_are_recorded()
    {
        ((HeadlessPlatform)Engine.Platform).BatteryLevel = 0.8f;
        var eye = new SceneObject("Eye").Add<Camera>();
        CameraRecorder camera = new();
        BatteryLevelRecorder battery = new(0.5f);
        Dictionary<string, string> data = new() { ["mode"] = "a" };
        foreach (var recorder in (IRecorder[])[camera, battery]) recorder.Start("song", data);
        Time.Step = 0.25;
        for (var i = 0; i < 31; i++)
        {
            eye.Object.LocalPosition = new(i, 0, 0);
            Engine.Frame();
            camera.Collect();
            battery.Collect();
        }
        Assert.Equal(["mode"], data.Keys);
        var followed = (CameraBucket)camera.Events[0];
        Assert.Equal("Eye", followed.CustomEventData!["camera"]);
        // The first 30 frames are reduced to their midpoint. The last frame is alone in its group.
        Assert.Equal([14.5f, 0, 0, 30, 0, 0], CameraWriterTools.AggregatePositions(followed));
        Assert.Equal([0, 0, 1, 0, 0, 1], CameraWriterTools.AggregateForwards(followed));
        // A sample is taken in every third frame: two frames take exactly as long as the interval, which isn't enough.
        Assert.Equal(10, ((BatteryLevelBucket)battery.Events[0]).BatteryLevels.Count);
    }

    [Theory]
    [InlineData(0.0234375f, 0.03125f)]
    [InlineData(0.0390625f, 0.03125f)]
    [InlineData(0.005f, 0.015625f)]
    public void A_frame_time_is_rounded_to_whole_display_refreshes(float reported, float expected) =>
        Assert.Equal(expected, FrameRateRecorder.QuantizeByPossibleVsyncTime(reported, 64));
}
