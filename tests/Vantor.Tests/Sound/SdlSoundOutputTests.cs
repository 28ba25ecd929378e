using System.Diagnostics;
using Vantor.Desktop.Sound;
using Vantor.Sound;

namespace Vantor.Tests.Sound;

public sealed class SdlSoundOutputTests : IDisposable
{
    readonly List<string> heard = [];
    SdlSoundOutput output = null!;
    SoundEngine engine = null!;
    uint music;
    int position;

    public void Dispose() => engine.Dispose();

    /// <param name="driver">It counts also where the environment asks for another one.</param>
    void Play(string driver)
    {
        SDL.SDL3.SDL_SetHintWithPriority("SDL_AUDIO_DRIVER", driver, SDL.SDL_HintPriority.SDL_HINT_OVERRIDE);
        output = new();
        engine = TestBanks.Engine(output, "a");
        music = engine.PostEvent(SoundId.Of("start"), TestBanks.Emitter, SoundCallbackType.UserCue | SoundCallbackType.SyncPoint,
            (SoundCallbackType type, in MusicSync sync) => heard.Add(sync.CueName ?? type.ToString()));
        engine.SetSwitch(SoundId.Of("song"), SoundId.Of("a"), TestBanks.Emitter);
        engine.PostEvent("play", TestBanks.Emitter);
    }

    /// <summary>SDL's dummy device fetches like a real one; a driver that doesn't exist is a machine without sound.</summary>
    [Theory]
    [InlineData("dummy", true)]
    [InlineData("none", false)]
    public void Music_plays_in_time_with_and_without_a_device(string driver, bool hasDevice)
    {
        Play(driver);
        RunUntil(() => output.HasDevice == hasDevice);
        RunUntil(() => position > 300);
        Assert.Equal(hasDevice, output.HasDevice);
        engine.PostEvent("tap", TestBanks.Emitter);
        IsInTime(() =>
        {
            heard.Clear();
            engine.PostEvent("halt", TestBanks.Emitter);
            engine.Seek(music, 3000);
            RunFor(100);
            Assert.Empty(heard);
            engine.PostEvent("resume", TestBanks.Emitter);
            // Until the sync point, the place where it was halted is heard.
            position = 0;
            var passed = RunFor(500, () => heard.Count > 0);
            Assert.Equal(["SyncPoint"], heard);
            return position - 3000 - passed;
        });
    }

    /// <summary>
    /// Time goes on in silence, seeks are answered, and the device that comes back is taken up where the music is by then.
    /// </summary>
    [Fact]
    public void A_device_that_goes_away_during_the_music_stops_neither_time_nor_sync_points()
    {
        Play("dummy");
        RunUntil(() => position > 300);
        Assert.Equal(["GAME_START"], heard);

        // Nobody tells which number the opened device has; the others refuse.
        for (uint id = 1; id < 10_000; id++) SDL.SDL3.SDL_PauseAudioDevice((SDL.SDL_AudioDeviceID)id);
        RunUntil(() => !output.HasDevice);
        Seek(3000);
        RunUntil(() => heard.Count == 2);
        IsInTime(MeasurePace);
        RunUntil(() => output.HasDevice);
        IsInTime(MeasurePace);
    }

    void Seek(int to)
    {
        engine.Seek(music, to);
        position = 0;
    }

    double MeasurePace()
    {
        // The song is over after eight seconds.
        if (position > 6000) Seek(3000);
        RunFor(50);
        var before = position;
        return RunFor(500) - (position - before);
    }

    /// <summary>A busy machine holds the music up for a moment; a fault does it each time.</summary>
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

    /// <returns>The milliseconds that have really passed.</returns>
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
            Assert.True(Stopwatch.GetElapsedTime(start).TotalSeconds < 30, "It never came to that.");
            engine.DispatchCallbacks();
            var before = position;
            engine.GetSourcePosition(music, ref position);
            Assert.True(position >= before, $"The music went from {before} ms back to {position} ms.");
        }
    }
}
