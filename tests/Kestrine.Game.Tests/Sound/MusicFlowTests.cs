/*
 * Leads the music through menus, loading, pause, fail, results and retry, and checks both the
 * music states and the clock. `Go` fires each change of the play's state on the event bus,
 * whereupon the audio state posts the triggers that switch the music. `heard` collects the states
 * that the player reports, and `Expect` waits for one of them and then empties the list. A frame
 * lasts 1/60 second, so 60 frames move the music by one second.
 */
using Kestrine.Game.Sound;
using Vantor.Sound;
using static Kestrine.Game.Events.GameControllerState;

namespace Kestrine.Game.Tests.Sound;

/// <summary>The music during a whole play, controlled by the play's events and the game's sound project.</summary>
public class MusicFlowTests : SoundTest
{
    readonly List<eMusicState> heard = [];
    /// <summary>
    /// The state last passed to `Go`, which the next event reports as the previous one.
    /// </summary>
    GameControllerState state = Initialising;

    [Fact]
    public void Each_phase_of_a_play_has_its_own_music_even_after_a_retry()
    {
        // The listeners are added before the music starts, so that no state is missed, and are
        // repeated, since the retry reaches some states again.
        foreach (var music in Enum.GetValues<eMusicState>())
            Music.ListenForMusicPlayerStateChange(music, eStateListenerType.Repeated, heard.Add);
        Music.StartMusicSystem();
        Load();
        State.AppFrontendBegin();
        Expect(eMusicState.Preview);
        State.AppFrontendEnd();
        State.AppInGameBegin();
        Go(TutorialPopups);
        Expect(eMusicState.Glue);
        Go(SongIntro);
        Go(WaitingForStart);
        Assert.False(Clock.IsSeeking);
        Expect(eMusicState.Game);
        Go(Playing);
        Frames(60);
        Assert.Equal(1, Clock.MusicSystemPlaybackTimeSeconds, 0.05);

        Go(Paused);
        Frames(60);
        Assert.Equal(1, Clock.MusicSystemPlaybackTimeSeconds, 0.05);
        Resume(0.5f);

        // A fail stops the song before the state changes. After the fail, the song resumes from the position to which it was rewound.
        Audio.PostEvent(GameConfigHandle.Data.Audio.GameplayMusicFail);
        Go(Failed);
        Frames(60);
        Resume(0.25f);
        // Three frames in `Resume` and 60 here make about 0.25 + 1.05 = 1.3 seconds, which is
        // within the tolerance.
        Frames(60);
        Assert.Equal(1.25, Clock.MusicSystemPlaybackTimeSeconds, 0.1);

        heard.Clear();
        Go(SongCompleteWaitingForResults);
        Expect(eMusicState.Results);
        Go(Results);
        Go(Retrying);
        Go(TutorialPopups);
        Go(SongIntro);
        Go(WaitingForStart);
        Expect(eMusicState.Game);
        // Half a second after the retry the clock reads 0.5, so the song has begun anew instead of
        // continuing.
        Frames(30);
        Assert.Equal(0.5, Clock.MusicSystemPlaybackTimeSeconds, 0.05);
    }

    [Fact]
    public void The_title_music_continues_in_the_menus_until_a_song_is_loaded()
    {
        Banks.LoadBankImmediately("start", SoundBank.Read(SoundBank.Pack(Path.Combine(GameContent, "sounds/start.xml"))));
        Music.StartMusicSystem();
        State.LoadingTitleBegin();
        Frames(60);
        State.LoadingEnd();
        State.AppFrontendBegin();
        // The 60 frames of the title and these 120 add up to 3 seconds, which proves that the menu
        // didn't restart the music.
        Frames(120);
        Assert.Equal(3, Clock.MusicSystemPlaybackTimeSeconds, 0.1);

        Load();
        // The preview begins 2 seconds into the song, and 30 frames add 0.5.
        Frames(30);
        Assert.Equal(2.5, Clock.MusicSystemPlaybackTimeSeconds, 0.1);
        // Back in the menus, the player hears the song again.
        State.AppFrontendEnd();
        Frames(60);
        State.AppFrontendBegin();
        Frames(30);
        Assert.Equal(2.5, Clock.MusicSystemPlaybackTimeSeconds, 0.1);
    }

    void Load()
    {
        var loaded = false;
        Music.PrepareNextMusic(Song("a", 1), playImmediately: true, _ => loaded = true);
        FramesUntil(() => loaded);
    }

    void Go(GameControllerState next)
    {
        (var previous, state) = (state, next);
        Events.Fire(new GameControllerStateChangedEvent(next, previous));
    }

    /// <summary>
    /// Follows a fixed order: the seek lies between the start and end of the rewind, and the state
    /// changes to Playing only after the music has reported its sync point. The listener can be
    /// added after the unpause, since the callback comes with a later frame.
    /// </summary>
    void Resume(float seconds)
    {
        var audio = GameConfigHandle.Data.Audio;
        Audio.PostEvent(audio.GameplayMusicRewindStart);
        Music.SetMusicToTime((int)(seconds * 1000));
        Audio.PostEvent(audio.GameplayMusicRewindEnd);
        Audio.PostEvent(audio.GameplayUnpause);
        var resumed = false;
        Music.ListenForWWiseCallback(SoundCallbackType.SyncPoint, eStateListenerType.OneOff, _ => resumed = true);
        Frames(3);
        Assert.True(resumed);
        Go(Playing);
    }

    /// <summary>Waits until this music plays. That takes up to three seconds, since a segment only begins at a bar.</summary>
    void Expect(eMusicState music)
    {
        for (var i = 0; i < 180 && !heard.Contains(music); i++) Frames();
        Assert.Contains(music, heard);
        // A state that was reported earlier must not satisfy the next call.
        heard.Clear();
    }
}
