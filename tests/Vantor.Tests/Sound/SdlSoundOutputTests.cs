using System.Diagnostics;
using Vantor.Desktop.Sound;
using Vantor.Sound;

namespace Vantor.Tests.Sound;

public sealed class SdlSoundOutputTests : IDisposable
{
    readonly List<string> heard = [];
    SdlSoundOutput output = null!;
    SoundEngine? engine;
    uint music;
    int position;
    /// <summary>Whether the position may decrease: after a seek, until its sound is heard.</summary>
    bool mayGoBack;

    public void Dispose() => engine?.Dispose();

    /// <summary>Selects SDL's sound driver, even if an environment variable selects another one.</summary>
    static void UseDriver(string driver) =>
        SDL.SDL3.SDL_SetHintWithPriority("SDL_AUDIO_DRIVER", driver, SDL.SDL_HintPriority.SDL_HINT_OVERRIDE);

    void Play(string driver)
    {
        UseDriver(driver);
        output = new();
        engine = TestBanks.Engine(output, "a");
        music = engine.PostEvent(SoundId.Of("start"), TestBanks.Emitter, SoundCallbackType.UserCue | SoundCallbackType.SyncPoint,
            (SoundCallbackType type, in MusicSync sync) => heard.Add(sync.CueName ?? type.ToString()));
        engine.SetSwitch(SoundId.Of("song"), SoundId.Of("a"), TestBanks.Emitter);
        engine.PostEvent("play", TestBanks.Emitter);
    }

    /// <summary>SDL's dummy device fetches like a real one. A driver that doesn't exist stands for a machine without sound.</summary>
    [Theory]
    [InlineData("dummy", true)]
    [InlineData("none", false)]
    public void The_music_advances_at_the_right_speed_with_and_without_a_sound_device(string driver, bool hasDevice)
    {
        List<string> told = [];
        void Listen(EngineLogEntry entry) => told.Add(entry.Message);
        EngineLog.Written += Listen;
        Play(driver);
        RunUntil(() => output.HasDevice == hasDevice);
        RunUntil(() => position > 300);
        EngineLog.Written -= Listen;
        Assert.Equal(hasDevice, output.HasDevice);
        Assert.Equal(hasDevice ? 0 : 1, told.Count(static line => line.StartsWith("No sound")));
        engine!.PostEvent("tap", TestBanks.Emitter);
        IsInTime(() =>
        {
            heard.Clear();
            engine!.PostEvent("halt", TestBanks.Emitter);
            Seek(3000);
            RunFor(100);
            Assert.Empty(heard);
            engine.PostEvent("resume", TestBanks.Emitter);
            var passed = RunFor(500, () => heard.Count > 0);
            Assert.Equal(["SyncPoint"], heard);
            return position - 3000 - passed;
        });
    }

    /// <summary>
    /// Without a device, the music's time continues, and each seek still reports its sync point. When the device returns, sound continues
    /// at the music's current position.
    /// </summary>
    [Fact]
    public void The_position_of_the_music_still_advances_if_the_sound_device_is_lost()
    {
        Play("dummy");
        RunUntil(() => position > 300);
        Assert.Equal(["GAME_START"], heard);

        StopDevice();
        Seek(3000);
        RunUntil(() => heard.Count == 2);
        IsInTime(MeasurePace);
        RunUntil(() => output.HasDevice);
        IsInTime(MeasurePace);
    }

    /// <summary>While a sound server restarts, SDL may still list its devices.</summary>
    [Fact]
    public void The_output_keeps_trying_to_reopen_a_device_that_has_stopped()
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        WriteSoundTo(Path.Combine(folder, "sound"));
        Play("disk");
        RunUntil(() => output.HasDevice);
        WriteSoundTo(Path.Combine(folder, "later", "sound"));
        StopDevice();
        // This is long enough for a first attempt to open the device, which fails.
        RunFor(3000);
        Assert.False(output.HasDevice);
        Directory.CreateDirectory(Path.Combine(folder, "later"));
        RunUntil(() => output.HasDevice);
    }

    static void WriteSoundTo(string file) => SDL.SDL3.SDL_SetHint(SDL.SDL3.SDL_HINT_AUDIO_DISK_OUTPUT_FILE, file);

    void StopDevice()
    {
        // SDL doesn't provide the id of the opened device. Calls with other ids have no effect.
        for (uint id = 1; id < 10_000; id++) SDL.SDL3.SDL_PauseAudioDevice((SDL.SDL_AudioDeviceID)id);
        RunUntil(() => !output.HasDevice);
    }

    /// <summary>The sound thread waits while the music is being changed, and closing the device waits for the sound thread.</summary>
    [Fact]
    public async Task The_sound_device_stays_open_even_if_changing_the_music_takes_longer_than_a_second()
    {
        UseDriver("dummy");
        SdlSoundOutput output = new();
        void Fill()
        {
            while (output.Update() is > 0 and var wanted) output.Write(new float[wanted * 2]);
        }
        void FillFor(double seconds)
        {
            for (var start = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(start).TotalSeconds < seconds; Thread.Sleep(5)) Fill();
        }
        while (!output.HasDevice) FillFor(0.1);
        FillFor(1);
        var change = Task.Run(() =>
        {
            output.BeginChange();
            Fill();
            // A busy machine takes this long to decode a song's first bars. A device that fetches nothing for this long usually counts as
            // stopped.
            Thread.Sleep(1500);
            Fill();
            output.EndChange();
            Fill();
            return output.HasDevice;
        }, TestContext.Current.CancellationToken);
        // In an earlier version, this change never ended.
        Assert.True(await change.WaitAsync(TimeSpan.FromMinutes(1), TestContext.Current.CancellationToken));
        var heard = output.Heard;
        FillFor(0.5);
        Assert.True(output.HasDevice && output.Heard > heard);
        output.Dispose();
    }

    /// <summary>
    /// When other threads started and ended SDL's sound, the thread that fetches events sometimes wrote to a lock that had been freed, and
    /// the process aborted.
    /// </summary>
    [Fact]
    public void SDLs_sound_system_is_started_and_stopped_on_the_thread_that_fetches_events()
    {
        UseDriver("dummy");
        static bool IsOn() => SDL.SDL3.SDL_WasInit(SDL.SDL_InitFlags.SDL_INIT_AUDIO) != 0;
        List<(bool Before, bool After)> calls = [];
        new SdlSoundOutput(call =>
        {
            var before = IsOn();
            call();
            calls.Add((before, IsOn()));
        }).Dispose();
        Assert.Equal([(false, true), (true, false)], calls);
    }

    void Seek(int to)
    {
        mayGoBack = true;
        engine!.Seek(music, to);
    }

    double MeasurePace()
    {
        // The song is over after eight seconds.
        if (position > 6000)
        {
            Seek(3000);
            RunUntil(() => !mayGoBack);
        }
        RunFor(50);
        var before = position;
        return RunFor(500) - (position - before);
    }

    /// <summary>Measures several times: a busy machine may delay the music once, but a fault delays it each time.</summary>
    static void IsInTime(Func<double> measureError)
    {
        double error = 0;
        for (var tries = 0; tries < 20; tries++)
        {
            error = measureError();
            if (Math.Abs(error) <= 100) return;
        }
        Assert.Fail($"The music is {error} ms off.");
    }

    /// <returns>The real number of milliseconds that have passed.</returns>
    double RunFor(double milliseconds, Func<bool>? until = null)
    {
        var start = Stopwatch.GetTimestamp();
        RunUntil(() => Stopwatch.GetElapsedTime(start).TotalMilliseconds >= milliseconds && until?.Invoke() != false);
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    void RunUntil(Func<bool> condition)
    {
        for (var start = Stopwatch.GetTimestamp(); !condition(); Thread.Sleep(5))
        {
            Assert.True(Stopwatch.GetElapsedTime(start).TotalMinutes < 2, "It never came to that.");
            engine!.DispatchCallbacks();
            var before = position;
            engine.GetSourcePosition(music, ref position);
            if (position >= before) continue;
            Assert.True(mayGoBack, $"The music went from {before} ms back to {position} ms.");
            mayGoBack = false;
        }
    }
}
