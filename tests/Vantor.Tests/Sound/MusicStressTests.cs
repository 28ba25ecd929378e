using Vantor.Sound;

namespace Vantor.Tests.Sound;

public class MusicStressTests
{
    readonly SimulatedDevice device = new(keeps: false);
    readonly SoundEngine engine;
    readonly uint music;
    int cues, syncPoints;

    public MusicStressTests()
    {
        engine = TestBanks.Engine(device, "a", "b");
        music = engine.PostEvent(SoundId.Of("start"), TestBanks.Emitter, SoundCallbackType.UserCue | SoundCallbackType.SyncPoint,
            (SoundCallbackType type, in MusicSync sync) =>
            {
                if (type == SoundCallbackType.UserCue) cues++;
                else syncPoints++;
            });
    }

    /// <summary>
    /// Sends random requests for ten simulated minutes. While a song is running, each request must take effect within three of the device's
    /// blocks. After that, the song's position must advance exactly as fast as the device plays.
    /// </summary>
    [Fact]
    public void Each_of_many_random_requests_to_the_music_takes_effect()
    {
        var random = new Random(7);
        string[] songs = ["a", "b", "gone"];
        var song = "gone";
        bool halted = false, seekOpen = false, cueOpen = false;
        int settled = 0, position = 0, checkedBlocks = 0;

        Post("play");
        for (long block = 0; block < 600L * ISoundOutput.Rate / SimulatedDevice.Block; block++)
        {
            if (random.Next(8) == 0)
            {
                settled = 0;
                switch (random.Next(6))
                {
                    case 0 or 1:
                        Assert.Equal(SoundResult.Success, engine.Seek(music, random.Next(200_000)));
                        (seekOpen, syncPoints) = (true, 0);
                        break;
                    case 2:
                        Post("halt");
                        halted = true;
                        break;
                    case 3:
                        Post("resume");
                        halted = false;
                        break;
                    case 4:
                        Post("play");
                        (halted, cueOpen, cues) = (false, true, 0);
                        break;
                    case 5:
                        var next = songs[random.Next(3)];
                        engine.SetSwitch(SoundId.Of("song"), SoundId.Of(next), TestBanks.Emitter);
                        halted &= next == song;
                        song = next;
                        break;
                }
            }

            engine.DispatchCallbacks();
            device.Fetch();
            var before = position;
            Assert.Equal(SoundResult.Success, engine.GetSourcePosition(music, ref position));
            if (++settled < 4) continue;

            checkedBlocks++;
            var expected = halted ? 0 : SimulatedDevice.Block * 1000.0 / ISoundOutput.Rate;
            Assert.InRange(position - before, expected - 1, expected + 1);
            if (halted) continue;
            Assert.True(!seekOpen || syncPoints > 0, "A seek was never answered.");
            Assert.True(!cueOpen || cues > 0, "A cue was lost.");
            seekOpen = cueOpen = false;
        }
        Assert.True(checkedBlocks > 10_000);
    }

    void Post(string name) => Assert.NotEqual(0u, engine.PostEvent(name, TestBanks.Emitter));
}
