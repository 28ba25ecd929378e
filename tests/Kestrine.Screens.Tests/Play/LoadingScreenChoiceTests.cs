using Kestrine.Game.UI.Loading;

namespace Kestrine.Screens.Tests.Play;

public sealed class LoadingScreenChoiceTests : IDisposable
{
    readonly PlayScreensStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Songs_whose_artist_has_pictures_get_their_own_loading_screen()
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

    [Fact]
    public void A_reused_loading_screen_shows_the_artist_as_soon_as_the_configuration_allows_it()
    {
        var template = Vantor.Templates.Template.Parse("test/artist", """
            <Template id="test/artist" at="fill">
              <LoadingScreen uiExtras="#Song"/>
              <Object name="Song" at="fill">
                <LoadingScreenArtistElementUIExtra artistPromoImage="#Promo" songArtworkRoot="#Cover"/>
                <Object name="Promo" at="fill"><TamberFlowImage/></Object>
                <Object name="Cover" at="fill"/>
              </Object>
            </Template>
            """);
        var screen = stage.Get<VantorFactory>().InstantiateUITransitionScreen<LoadingScreen>(template.Original)!;
        SongArtistTemplate artist = new() { promoImages = [new() { image = new() { id = "ui/disc" }, suitableForLoadingScreen = true }] };
        screen.Setup(LoadingScreenDataProvider.CreateForBeatmap(new() { Song = new() { artist = artist } }));

        string[] Open()
        {
            var extra = screen.GetInChildren<LoadingScreenUIExtra>(true)!;
            extra.AboutToOpen(screen);
            return [.. extra.Object.Children.Where(static part => part.Active).Select(static part => part.Name)];
        }

        Assert.Equal(["Cover"], Open());
        FeatureFlagGroup everywhere = new() { matches = [new DeviceFilter()] };
        stage.Config.Config = new();
        stage.Config.FeatureFlags = new() { ArtistLoadingScreenEnabled = everywhere, ArtistPromoArtEnabled = everywhere };
        Assert.Equal(["Promo"], Open());
    }
}
