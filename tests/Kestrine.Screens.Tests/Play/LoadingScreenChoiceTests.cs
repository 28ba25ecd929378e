using Kestrine.Game.UI.Loading;
using Vantor;

namespace Kestrine.Screens.Tests.Play;

public sealed class LoadingScreenChoiceTests : IDisposable
{
    readonly PlayStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Songs_whose_artist_has_pictures_get_a_screen_of_their_own()
    {
        stage.Config.UIConfig.LoadingScreens.ArtistRhythmGame = new() { id = "loading/default" };
        var factory = stage.Get<VantorFactory>();
        var controller = factory.Instantiate<LoadingScreenController>();
        var (usual, artists) = (factory.Instantiate<DefaultLoadingScreenProvider>(), factory.Instantiate<ArtistLoadingScreenProvider>());
        controller.AddLoadingScreenProvider(usual);
        controller.AddLoadingScreenProvider(artists);

        LoadingScreen? GetFor(SongArtistTemplate? artist)
        {
            LoadingScreen? screen = null;
            Routine.Start(controller.GetLoadingScreenForShowing(
                LoadingScreenType.RhythmGame, LoadingScreenDataProvider.CreateForBeatmap(new() { Song = new() { artist = artist } }), null,
                made => screen = made));
            Assert.True(stage.Until(() => screen));
            return screen;
        }

        SongArtistTemplate suitable = new() { promoImages = [new() { image = new() { id = "ui/disc" }, suitableForLoadingScreen = true }] };
        var screen = GetFor(suitable);
        Assert.Same(usual.GetLoadingScreenForType(LoadingScreenType.RhythmGame), screen);
        stage.Config.FeatureFlags.ArtistLoadingScreenEnabled = new() { matches = [new DeviceFilter()] };
        Assert.NotSame(screen, GetFor(suitable));
        Assert.Same(screen, GetFor(new()));
        Assert.Same(screen, GetFor(null));
        Assert.Equal(2, controller.GetAllCreatedLoadingScreensForType(LoadingScreenType.RhythmGame).Count);
    }
}
