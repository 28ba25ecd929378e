using System.Diagnostics;
using Vantor.Desktop.Sound;
using Vantor.Sound;

namespace Vantor.Tests.Sound;

public class SdlSoundOutputTests
{
    /// <summary>SDL's dummy device fetches like a real one; a driver that doesn't exist is a machine without sound.</summary>
    [Theory]
    [InlineData("dummy", true)]
    [InlineData("none", false)]
    public void Music_plays_in_time_with_and_without_a_device(string driver, bool hasDevice)
    {
        SDL.SDL3.SDL_SetHint("SDL_AUDIO_DRIVER", driver);
        var output = new SdlSoundOutput();
        using SoundEngine engine = TestBanks.Engine(output, "a");
        Assert.Equal(hasDevice, output.HasDevice);

        var heard = new List<string>();
        uint music = engine.PostEvent(SoundId.Of("start"), TestBanks.Emitter, SoundCallbackType.UserCue | SoundCallbackType.SyncPoint,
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

        int position = 0;
        engine.GetSourcePosition(music, ref position);
        Assert.InRange(position, 3350, 3600);

        void Run(double seconds)
        {
            for (long start = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(start).TotalSeconds < seconds; Thread.Sleep(10))
                engine.DispatchCallbacks();
        }
    }
}
