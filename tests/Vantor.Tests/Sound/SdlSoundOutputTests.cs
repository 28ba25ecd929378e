using System.Diagnostics;
using Vantor.Desktop.Sound;
using Vantor.Sound;

namespace Vantor.Tests.Sound;

public class SdlSoundOutputTests
{
    /// <summary>Also where the environment asks for another one.</summary>
    static void UseDriver(string name) =>
        SDL.SDL3.SDL_SetHintWithPriority("SDL_AUDIO_DRIVER", name, SDL.SDL_HintPriority.SDL_HINT_OVERRIDE);

    /// <summary>SDL's dummy device fetches like a real one; a driver that doesn't exist is a machine without sound.</summary>
    [Theory]
    [InlineData("dummy", true)]
    [InlineData("none", false)]
    public void Music_plays_in_time_with_and_without_a_device(string driver, bool hasDevice)
    {
        UseDriver(driver);
        var output = new SdlSoundOutput();
        using var engine = TestBanks.Engine(output, "a");
        Assert.Equal(hasDevice, output.HasDevice);

        var heard = new List<string>();
        var music = engine.PostEvent(SoundId.Of("start"), TestBanks.Emitter, SoundCallbackType.UserCue | SoundCallbackType.SyncPoint,
            (SoundCallbackType type, in MusicSync sync) => heard.Add(sync.CueName ?? type.ToString()));
        engine.SetSwitch(SoundId.Of("song"), SoundId.Of("a"), TestBanks.Emitter);
        engine.PostEvent("play", TestBanks.Emitter);
        Run(0.5);
        engine.PostEvent("tap", TestBanks.Emitter);
        engine.PostEvent("halt", TestBanks.Emitter);
        engine.Seek(music, 3000);
        Run(0.1);
        Assert.Equal(["GAME_START"], heard);
        engine.PostEvent("resume", TestBanks.Emitter);
        Run(0.5);
        Assert.Equal(["GAME_START", "SyncPoint"], heard);

        var position = 0;
        engine.GetSourcePosition(music, ref position);
        Assert.InRange(position, 3350, 3600);

        void Run(double seconds)
        {
            for (var start = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(start).TotalSeconds < seconds; Thread.Sleep(10))
                engine.DispatchCallbacks();
        }
    }

    /// <summary>
    /// Time goes on in silence, seeks are answered, and the device that comes back is taken up where the music is by then.
    /// </summary>
    [Fact]
    public void A_device_that_goes_away_during_the_music_stops_neither_time_nor_sync_points()
    {
        UseDriver("dummy");
        var output = new SdlSoundOutput();
        using var engine = TestBanks.Engine(output, "a");
        int syncPoints = 0, position = 0;
        var music = engine.PostEvent(SoundId.Of("start"), TestBanks.Emitter, SoundCallbackType.SyncPoint,
            (SoundCallbackType _, in MusicSync _) => syncPoints++);
        engine.SetSwitch(SoundId.Of("song"), SoundId.Of("a"), TestBanks.Emitter);
        engine.PostEvent("play", TestBanks.Emitter);
        RunUntil(() => position > 300);

        // Nobody tells which number the opened device has; the others refuse.
        for (uint id = 1; id < 10_000; id++) SDL.SDL3.SDL_PauseAudioDevice((SDL.SDL_AudioDeviceID)id);
        RunUntil(() => !output.HasDevice);
        engine.Seek(music, 3000);
        position = 0;
        RunUntil(() => syncPoints == 1);
        KeepsPace();
        RunUntil(() => output.HasDevice);
        RunUntil(() => position > 5500);
        KeepsPace();

        void KeepsPace()
        {
            var before = position;
            var start = Stopwatch.GetTimestamp();
            RunUntil(() => Stopwatch.GetElapsedTime(start).TotalSeconds > 0.5);
            Assert.Equal(Stopwatch.GetElapsedTime(start).TotalMilliseconds, position - before, 100.0);
        }

        void RunUntil(Func<bool> condition)
        {
            for (var start = Stopwatch.GetTimestamp(); !condition(); Thread.Sleep(5))
            {
                Assert.True(Stopwatch.GetElapsedTime(start).TotalSeconds < 8, "It never came to that.");
                engine.DispatchCallbacks();
                var before = position;
                engine.GetSourcePosition(music, ref position);
                Assert.True(position >= before, $"The music went from {before} ms back to {position} ms.");
            }
        }
    }
}
