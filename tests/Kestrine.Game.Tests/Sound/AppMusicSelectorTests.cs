using Kestrine.Game.Delivery;
using Kestrine.Game.Sound;
using Quillon.Base.Signals;

namespace Kestrine.Game.Tests.Sound;

public class AppMusicSelectorTests : SoundTest
{
    readonly SongTemplate a = Song("a", 1), b = Song("b", 2);
    readonly DeviceSettings settings;
    readonly Signal<KestrineAudioStateMenuSubFlowChangedEvent> menu = new();
    readonly AppMusicSelector selector;

    public AppMusicSelectorTests()
    {
        Music.StartMusicSystem();
        settings = new DeviceSettings();
        selector = new AppMusicSelector(Container.Resolve<SongAssetLoader>()!, Music, Audio, GameConfigHandle, settings, menu);
    }

    [Fact]
    public void The_selected_song_plays_until_it_is_toggled_off_or_the_events_tab_opens()
    {
        Assert.Equal(SelectMusicResponse.DownloadedPlayingNow, selector.SelectMusic(a));
        Assert.Equal(SelectMusicResponse.AlreadyRequestedOrPlaying, selector.SelectMusic(a));
        FramesUntil(() => Music.IsMusicPlaying(a));
        selector.ToggleMusic(b);
        FramesUntil(() => Music.IsMusicPlaying(b));
        selector.ToggleMusic(b);
        Assert.False(Music.IsMusicPlaying(b));
        Assert.Null(selector.SongTemplate);

        selector.SelectMusic(b);
        FramesUntil(() => Music.IsMusicPlaying(b));
        menu.Dispatch(new(eMenuAudioSubFlowState.ShopTab));
        Assert.Equal(b, selector.SongTemplate);
        menu.Dispatch(new(eMenuAudioSubFlowState.EventsTab));
        Assert.False(Music.IsMusicPlaying(b));
        Assert.Null(selector.SongTemplate);
    }

    [Fact]
    public void The_selected_song_resumes_when_the_events_tab_closes_unless_music_was_stopped_there()
    {
        selector.SelectMusic(a);
        menu.Dispatch(new(eMenuAudioSubFlowState.EventsTab));
        menu.Dispatch(new(eMenuAudioSubFlowState.LiveOpsEventWheel));
        menu.Dispatch(new(eMenuAudioSubFlowState.EventsTab));
        menu.Dispatch(new(eMenuAudioSubFlowState.CustomisationsTab));
        FramesUntil(() => Music.IsMusicPlaying(a));

        menu.Dispatch(new(eMenuAudioSubFlowState.EventsTab));
        selector.ToggleMusic(b);
        selector.ToggleMusic(b);
        menu.Dispatch(new(eMenuAudioSubFlowState.ShopTab));
        Assert.Null(selector.SongTemplate);
    }

    [Fact]
    public void Only_the_last_selected_song_plays_if_two_are_selected_before_they_are_downloaded()
    {
        settings.Developer.DebugSettings_PretendSongNotDownloaded.Value = true;
        Assert.Equal(SelectMusicResponse.DownloadPending, selector.SelectMusic(a));
        selector.SelectMusic(b);
        Frames(30);
        Assert.False(Music.IsMusicPlaying(b));

        settings.Developer.DebugSettings_PretendSongNotDownloaded.Value = false;
        selector.SongAudioLoadUpdate(SongAudioLoadState.AudioAvailable, new(a, 1));
        FramesUntil(() => Music.IsMusicPlaying(b));
    }

    [Fact]
    public void A_playing_song_goes_on_if_it_is_selected_again_while_another_song_is_loading()
    {
        selector.SelectMusic(a);
        FramesUntil(() => Music.IsMusicPlaying(a));
        selector.SelectMusic(b);
        selector.SelectMusic(a);
        var isLoaded = false;
        Banks.LoadBank(b.audioAsset, _ => isLoaded = true);
        FramesUntil(() => isLoaded);
        Frames(10);
        Assert.True(Music.IsMusicPlaying(a));
    }

    [Fact]
    public void A_song_whose_music_cant_be_loaded_can_be_selected_again()
    {
        var missing = Song("missing", 3);
        selector.SelectMusic(missing);
        FramesUntil(() => selector.SongTemplate == null);
        Assert.Equal(SelectMusicResponse.DownloadedPlayingNow, selector.SelectMusic(missing));
    }
}
