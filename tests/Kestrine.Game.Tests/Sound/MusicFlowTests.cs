using Kestrine.Game.Sound;
using Vantor.Sound;
using static Kestrine.Game.Events.GameControllerState;

namespace Kestrine.Game.Tests.Sound;

/// <summary>The music through a whole play, as the play controller and the game's sound project drive it.</summary>
public class MusicFlowTests : SoundTest
{
    readonly List<eMusicState> heard = [];
    GameControllerState state = Initialising;

    [Fact]
    public void The_music_follows_a_play_from_the_menu_to_the_results_and_through_a_retry()
    {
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

        // A fail halts the song before the state changes; a continue goes on from where the rewind led.
        Audio.PostEvent(GameConfigHandle.Data.Audio.GameplayMusicFail);
        Go(Failed);
        Frames(60);
        Resume(0.25f);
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
        Frames(30);
        Assert.Equal(0.5, Clock.MusicSystemPlaybackTimeSeconds, 0.05);
    }

    [Fact]
    public void The_titles_music_goes_on_until_there_is_a_song_to_look_at()
    {
        Banks.LoadBankImmediately("start", SoundBank.Read(SoundBank.Pack(Path.Combine(GameContent, "sounds/start.xml"))));
        Music.StartMusicSystem();
        State.LoadingTitleBegin();
        Frames(60);
        State.LoadingEnd();
        State.AppFrontendBegin();
        Frames(120);
        Assert.Equal(3, Clock.MusicSystemPlaybackTimeSeconds, 0.1);

        Load();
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

    /// <summary>Waits for this music. Three seconds are the longest that a segment waits for its bar.</summary>
    void Expect(eMusicState music)
    {
        for (var i = 0; i < 180 && !heard.Contains(music); i++) Frames();
        Assert.Contains(music, heard);
        heard.Clear();
    }
}
