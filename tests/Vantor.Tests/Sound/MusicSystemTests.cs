using System.Runtime.CompilerServices;
using Vantor.Platforms;
using Vantor.Sound;

namespace Vantor.Tests.Sound;

public class MusicSystemTests
{
    double now;
    readonly List<string> heard = [];
    readonly SoundEngine engine;
    readonly uint music;

    public MusicSystemTests()
    {
        engine = TestBanks.Engine(new SilentOutput(() => now), "a", "b");
        music = engine.PostEvent(SoundId.Of("start"), TestBanks.Emitter,
            SoundCallbackType.UserCue | SoundCallbackType.SyncPoint,
            (SoundCallbackType type, in MusicSync sync) => heard.Add(sync.CueName ?? type.ToString()));
        Choose("a");
    }

    [Fact]
    public void A_halted_song_resumes_at_the_new_position_after_a_seek()
    {
        Post("play");
        Assert.Empty(heard);
        engine.DispatchCallbacks();
        Assert.Equal(["GAME_START"], heard);

        Pass(1.5);
        Assert.Equal(1500, Position);
        Post("halt");
        Assert.Equal(0, Playing);
        Pass(1);
        Assert.Equal(1500, Position);

        Assert.Equal(SoundResult.Success, engine.Seek(music, 700));
        Assert.Equal(700, Position);
        Pass(1);
        Assert.Equal(["GAME_START"], heard);
        Post("resume");
        Assert.Equal(1, Playing);
        Pass(0);
        Assert.Equal(["GAME_START", "SyncPoint"], heard);
        Pass(0.25);
        Assert.Equal(950, Position);

        Assert.Equal(SoundResult.Fail, engine.Seek(music, -1));
        Assert.Equal(SoundResult.Success, engine.Seek(music, 60_000));
        Pass(1);
        Assert.Equal(61_000, Position);
        Assert.Equal(["GAME_START", "SyncPoint", "SyncPoint"], heard);
    }

    /// <summary>The process may have been stopped for minutes, or the machine may have been busy with something else.</summary>
    [Fact]
    public void The_song_pauses_while_the_process_is_stopped()
    {
        Post("play");
        Pass(1.5);
        now += 70;
        engine.DispatchCallbacks();
        Assert.Equal(1500, Position);
        Pass(0.5);
        Assert.Equal(2000, Position);
    }

    /// <summary>
    /// Other threads still read the clock during a long frame, so the clock can't notice the frame by a long time between two reads.
    /// </summary>
    [Fact]
    public void The_silent_clock_stops_during_a_frame_that_takes_longer_than_a_second()
    {
        using HeadlessPlatform platform = new();
        Engine.Start(platform);
        try
        {
            SilentClock clock = new(static () => Time.Precise);
            for (; Time.Precise < 1.3; Thread.Sleep(5)) _ = clock.Frame;
            Assert.InRange(clock.Frame, 1, ISoundOutput.Rate);
        }
        finally { Engine.Shutdown(); }
    }

    [Fact]
    public void A_song_that_has_faded_out_is_freed()
    {
        const int SongBytes = 8 * 48_000 * 4;
        var before = GC.GetTotalMemory(forceFullCollection: true);
        PlayAndReplace();
        Pass(1);
        Assert.InRange(GC.GetTotalMemory(forceFullCollection: true) - before, long.MinValue, SongBytes / 2);
        Assert.Equal(1000, Position);
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    void PlayAndReplace()
    {
        var bank = TestBanks.Song("c");
        engine.LoadBank(bank);
        Choose("c");
        Post("play");
        Pass(1);
        Choose("b");
        engine.UnloadBank(bank);
    }

    [Fact]
    public void A_song_restarts_unless_the_player_goes_on_after_a_fail()
    {
        Post("play");
        Pass(3);
        Post("failed");
        engine.Seek(music, 2000);
        Post("resume");
        Post("goOn");
        Post("play");
        Pass(0.5);
        Assert.Equal(2500, Position);
        Post("play");
        Pass(0.5);
        Assert.Equal(500, Position);
        Assert.Equal(["GAME_START", "SyncPoint", "GAME_START"], heard);
    }

    [Fact]
    public void The_preview_of_a_song_loops_until_another_song_is_chosen()
    {
        Post("menu");
        Pass(3);
        Assert.Equal(3000, Position);
        Choose("b");
        Pass(0.1);
        Assert.Equal(2100, Position);
        Assert.Equal(["PREV_START", "PREV_START"], heard);
    }

    [Fact]
    public void The_music_of_the_results_starts_at_the_next_bar()
    {
        Post("play");
        Pass(1.2);
        Post("results");
        Pass(0.7);
        Assert.Equal(["GAME_START"], heard);
        Assert.Equal(1900, Position);
        Pass(0.2);
        Assert.Equal(["GAME_START", "RESU_START"], heard);
        Assert.Equal(100, Position);
    }

    /// <summary>Each case has two bars of a metre. Menus move to the beats, and the next music may start at a bar.</summary>
    [Theory]
    [InlineData("4/4", "0 500 1000 1500 2000 2500 3000 3500")]
    [InlineData("3/4", "0 500 1000 1500 2000 2500")]
    [InlineData("6/8", "0 750 1500 2250")]
    [InlineData("7/8", "0 500 1000 1750 2250 2750")]
    public void Beats_and_bars_match_the_songs_metre(string metre, string beats)
    {
        const int Step = 50;
        engine.LoadBank(TestBanks.Song("odd", metre));
        List<int> nods = [];
        engine.PostEvent(SoundId.Of("kill"), TestBanks.Emitter);
        engine.PostEvent(SoundId.Of("start"), TestBanks.Emitter, SoundCallbackType.Beat | SoundCallbackType.UserCue,
            (SoundCallbackType type, in MusicSync sync) =>
            {
                if (type == SoundCallbackType.Beat) nods.Add((int)(now * 4) * 250); // rounded down, since a beat is reported a little late
                else heard.Add(sync.CueName!);
            });
        Choose("odd");
        Post("play");
        var twoBars = 1000 * Metre.Read(metre).BeatsPerBar; // at 120 beats a minute
        for (var time = 0; time < twoBars - Step; time += Step) Pass(Step / 1000.0);
        Assert.Equal(beats, string.Join(' ', nods));
        Post("results");
        heard.Clear();
        Pass(2.5 * Step / 1000);
        Assert.Equal(["RESU_START"], heard);
    }

    [Fact]
    public void A_stopped_music_system_gets_a_new_id_when_it_is_started_again()
    {
        Post("play");
        engine.Seek(music, 1000);
        Post("kill");
        Pass(1);
        Assert.Empty(heard);
        var position = 7;
        Assert.Equal(SoundResult.NotPlaying, engine.GetSourcePosition(music, ref position));
        Assert.Equal(SoundResult.NotPlaying, engine.Seek(music, 0));
        Assert.Equal(7, position);
        Assert.Equal(0, Playing);
        Assert.NotEqual(music, engine.PostEvent(SoundId.Of("start"), TestBanks.Emitter));
    }

    [Fact]
    public void The_sound_engine_refuses_unknown_names_and_ids()
    {
        Assert.Equal(0u, engine.PostEvent("nothing", TestBanks.Emitter));
        Assert.Equal(0u, engine.PostEvent("tap", 99));
        Assert.Equal(SoundResult.UnknownObject, engine.SetSwitch(1, 1, 99));
        Assert.Equal(SoundResult.UnknownParameter, engine.GetGlobalParameter(3, out _));
        var bank = TestBanks.Song("c");
        Assert.Equal(SoundResult.UnknownBank, engine.UnloadBank(bank));
        Assert.Equal(SoundResult.Success, engine.LoadBank(bank));
        Assert.Equal(SoundResult.BankAlreadyLoaded, engine.LoadBank(bank));
        Assert.Equal(SoundResult.Success, engine.UnloadBank(bank));
    }

    [Theory]
    [InlineData("<Song id='a'><Files music='clicks.ogg'/></Song>")]
    [InlineData("<Bank><Event name='a'><Dance/></Event></Bank>")]
    [InlineData("<Bank><Event name='a'><Halt if='flow'/></Event></Bank>")]
    [InlineData("<Bank><Horn/></Bank>")]
    public void A_bank_with_a_mistake_is_refused(string description) =>
        Assert.Throws<InvalidDataException>(() => TestBanks.Read(description));

    [Fact]
    public void A_bank_can_contain_a_song_and_the_event_that_plays_it()
    {
        engine.LoadBank(TestBanks.Read("""
            <Bank>
              <Song id="theme" bpm="120" music="clicks.ogg"><Segment name="preview" from="1" to="2" loop="true"/></Song>
              <Event name="title"><Switch to="song:theme"/><Segment name="preview"/></Event>
            </Bank>
            """));
        engine.PostEvent("title", TestBanks.Emitter);
        Assert.Equal(2000, Position);
    }

    /// <summary>The decoder could hang if the data is damaged.</summary>
    [Fact]
    public void A_damaged_bank_is_refused()
    {
        var image = TestBanks.Pack("""<Song id="a" bpm="120" music="clicks.ogg"/>""");
        SoundBank.Read(image);
        image[image.Length / 2] ^= 1;
        Assert.Contains("damaged", Assert.Throws<InvalidDataException>(() => SoundBank.Read(image)).Message);
    }

    [Fact]
    public void A_frequency_band_is_louder_on_the_beat_than_between_beats()
    {
        Post("play");
        Pass(0.01);
        engine.GetGlobalParameter(SoundId.Of("bass"), out var onBeat);
        Pass(0.4);
        engine.GetGlobalParameter(SoundId.Of("bass"), out var between);
        Assert.InRange(onBeat, -6, 0);
        Assert.InRange(between, -48, -20);
    }

    int Position
    {
        get
        {
            var milliseconds = -1;
            Assert.Equal(SoundResult.Success, engine.GetSourcePosition(music, ref milliseconds));
            return milliseconds;
        }
    }

    float Playing
    {
        get
        {
            Assert.Equal(SoundResult.Success, engine.GetGlobalParameter(SoundId.Of("playing"), out var value));
            return value;
        }
    }

    void Post(string name) => Assert.NotEqual(0u, engine.PostEvent(name, TestBanks.Emitter));

    void Choose(string song) => engine.SetSwitch(SoundId.Of("song"), SoundId.Of(song), TestBanks.Emitter);

    void Pass(double seconds)
    {
        var end = now + seconds;
        do
        {
            now = Math.Min(end, now + 0.5);
            engine.DispatchCallbacks();
        }
        while (now < end);
    }
}
