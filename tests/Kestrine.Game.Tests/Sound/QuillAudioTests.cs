/*
 * Checks how QuillAudio handles incomplete triggers, disabled sound and its place in the game's
 * sound template. The first two tests judge by the position of the music, since the sound itself
 * can't be heard here.
 */
using Kestrine.Game.Sound;
using Vantor;
using Vantor.Sound;
using Vantor.Templates;

namespace Kestrine.Game.Tests.Sound;

public class QuillAudioTests : SoundTest
{
    [Fact]
    public void A_trigger_without_an_event_still_sets_its_switch()
    {
        var music = Audio.PostEvent(GameConfigHandle.Data.Audio.MusicSystemStart);
        Audio.PostEvent(GameConfigHandle.Data.Audio.MainMenuFlowEnter);
        var loaded = false;
        Banks.LoadBank(new VantorAsset { id = "a" }, _ => loaded = true);
        FramesUntil(() => loaded);
        var position = 0;
        Frames(60);
        Assert.True(Audio.GetSourcePlayPosition(music, ref position));

        Events.Fire(new PostAudioTrigger(
            new AudioTrigger { wwiseSwitch = new WwiseSwitch { switchId = SoundId.Of("song"), switchState = SoundId.Of("a") } }));
        Frames(6);
        Audio.GetSourcePlayPosition(music, ref position);
        // The switch selects song a, whose preview begins at 2000 ms, and 6 frames add 100 ms.
        Assert.Equal(2100, position, 20.0);
        // Requests without a trigger or an RTPC must pass without an exception.
        Events.Fire(new PostAudioTrigger(null));
        Events.Fire(new PostAudioRTPC(null, 1));
    }

    /// <summary>A play's clock follows the music, so the music must run even if no sound is played.</summary>
    [Fact]
    public void The_game_starts_and_songs_play_silently_if_sound_is_switched_off()
    {
        Audio.WwiseEnabled = false;
        var called = false;
        // Even without a bank, the callback must come before Setup returns, as no frame runs
        // before the check.
        Audio.Setup(null, () => called = true);
        Assert.True(called);
        Start(Song("a", 1));
        Frames(60);
        Assert.Equal(1, Clock.MusicSystemPlaybackTimeSeconds, 0.05);
        Music.SetMusicToTime(5000);
        Frames(60);
        Assert.Equal(6, Clock.MusicSystemPlaybackTimeSeconds, 0.05);
    }

    [Fact]
    public void The_sound_template_of_the_game_contains_QuillAudio()
    {
        // The base class has set a temporary folder that holds only song banks, so the game's own
        // content is selected again.
        Assets.ContentFolder = GameContent;
        Assert.NotNull(Assets.Load<Template>("sound")!.Get<QuillAudio>());
    }
}
