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
    public void The_song_that_is_looked_at_plays_until_it_is_toggled_off_or_another_place_is_entered()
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
    public void Who_only_passes_through_the_events_takes_the_music_along_and_who_stopped_it_there_doesnt()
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
    public void A_song_that_is_still_on_its_way_plays_when_it_has_come_unless_another_is_selected_by_then()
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
    public void Who_comes_back_to_the_song_that_still_plays_keeps_it_though_another_was_on_its_way()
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
    public void A_song_whose_music_cant_be_loaded_may_be_selected_again()
    {
        var missing = Song("missing", 3);
        selector.SelectMusic(missing);
        FramesUntil(() => selector.SongTemplate == null);
        Assert.Equal(SelectMusicResponse.DownloadedPlayingNow, selector.SelectMusic(missing));
    }
}
