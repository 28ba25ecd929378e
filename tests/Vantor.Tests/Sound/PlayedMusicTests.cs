using Vantor.Sound;

namespace Vantor.Tests.Sound;

public class PlayedMusicTests
{
    const int Beat = ISoundOutput.Rate / 2;

    readonly SimulatedDevice device = new();
    readonly SoundEngine engine;
    readonly uint music;

    public PlayedMusicTests()
    {
        engine = TestBanks.Engine(device, "a");
        music = engine.PostEvent("start", TestBanks.Emitter);
        engine.SetSwitch(SoundId.Of("song"), SoundId.Of("a"), TestBanks.Emitter);
    }

    [Fact]
    public void A_loop_is_seamless()
    {
        engine.PostEvent("menu", TestBanks.Emitter);
        Play(6);
        AssertClicksAt([.. Enumerable.Range(0, 13).Select(beat => beat * Beat)]);
    }

    [Fact]
    public void A_seek_discards_music_that_was_written_ahead()
    {
        engine.PostEvent("play", TestBanks.Emitter);
        Play(1.2);
        var at = device.Played.Count;
        engine.Seek(music, 3400);
        Play(1);
        AssertClicksAt(0, Beat, 2 * Beat, at + Beat / 5, at + Beat / 5 + Beat);
    }

    [Fact]
    public void A_song_halted_many_times_keeps_its_position()
    {
        engine.PostEvent("play", TestBanks.Emitter);
        var silence = 0;
        for (var i = 0; i < 20; i++)
        {
            Play(0.1);
            engine.PostEvent("halt", TestBanks.Emitter);
            var from = device.Played.Count;
            Play(0.1);
            silence += device.Played.Count - from;
            Assert.All(device.Played.Skip(from + 240), sample => Assert.Equal(0, sample));
            engine.PostEvent("resume", TestBanks.Emitter);
        }
        Play(0.1);
        Assert.Equal((device.Heard - silence) * 1000 / ISoundOutput.Rate, Position);
    }

    [Fact]
    public void A_sound_requested_many_times_at_once_plays_only_once()
    {
        for (var i = 0; i < 14; i++) engine.PostEvent("tap", TestBanks.Emitter);
        Assert.Equal(1, device.ClipsPlayed);
        Play(0.1);
        engine.PostEvent("tap", TestBanks.Emitter);
        Assert.Equal(2, device.ClipsPlayed);
    }

    /// <summary>Compares each sample with the song's, also after a pause with a seek backwards, and after the song's end.</summary>
    [Fact]
    public void The_output_matches_the_samples_of_the_song()
    {
        var song = SoundClip.Decode(File.ReadAllBytes(TestBanks.ClicksFile)).Samples;
        engine.PostEvent("play", TestBanks.Emitter);
        Play(3.3);
        AssertSong(0, device.Played.Count, 0);
        engine.PostEvent("halt", TestBanks.Emitter);
        Play(0.5);
        engine.Seek(music, 1250);
        Play(0.5);
        var resumed = device.Played.Count;
        engine.PostEvent("resume", TestBanks.Emitter);
        // The resumed music isn't heard yet.
        Assert.Equal(1250, Position);
        Play(8);
        AssertSong(resumed, device.Played.Count, 1250 * ISoundOutput.Rate / 1000);

        void AssertSong(int from, int to, int songFrom)
        {
            const int fadeIn = 240;
            for (var i = from + fadeIn; i < to; i++)
            {
                var sample = (songFrom + i - from) * 2;
                Assert.Equal(sample < song.Length ? song[sample] / 32768f : 0, device.Played[i], 1e-6f);
            }
        }
    }

    int Position
    {
        get
        {
            var milliseconds = 0;
            Assert.Equal(SoundResult.Success, engine.GetSourcePosition(music, ref milliseconds));
            return milliseconds;
        }
    }

    void Play(double seconds)
    {
        for (var blocks = (int)Math.Ceiling(seconds * ISoundOutput.Rate / SimulatedDevice.Block); blocks > 0; blocks--)
        {
            engine.DispatchCallbacks();
            device.Fetch();
        }
    }

    /// <summary>Because of the codec, a click can begin up to a millisecond earlier or later.</summary>
    void AssertClicksAt(params int[] expected)
    {
        var clicks = new List<int>();
        for (var i = 0; i < device.Played.Count; i++)
            if (device.Played[i] > 0.3f && (clicks.Count == 0 || i - clicks[^1] > Beat / 4)) clicks.Add(i);
        Assert.Equal(expected.Length, clicks.Count);
        Assert.All(expected.Zip(clicks), pair => Assert.InRange(pair.Second - pair.First, -48, 48));
    }
}
