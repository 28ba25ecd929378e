/*
 * Puts the loading screen on show in three ways: alone on a bare canvas, for a chosen song, and
 * over a begun session. The first scene owns its screen and drives the progress bar from Update.
 * The other two start the game first and then go through the app's LoadingScreenController, which
 * they resolve from the app's container. The last one also hands the controller a callback, which
 * starts a coroutine that fills part of the bar and later hides the screen.
 */
using Kestrine.Game.Delivery;
using Kestrine.Game.UI.Loading;

namespace Gallery.Scenes;

/// <summary>The default loading screen, with increasing progress.</summary>
public sealed class Loading : GalleryScene
{
    LoadingScreen screen = null!;

    public override void Build()
    {
        screen = CanvasFixture.Start(static container => container.Bind<IStreamableImageController>().From<ShippedImages>())
            .Add("loading/default").Get<LoadingScreen>()!;
        Routine.Start(screen.EnterCoroutine());
    }

    /// <summary>
    /// The bar fills evenly over two seconds and then stays full: 0.25 at half a second, 1 from
    /// second two on.
    /// </summary>
    public override void Update(float time) => screen.SetProgress(Math.Min(time / 2, 1));
}

/// <summary>The loading screen of a song: its cover turns on a record, and the background has its colours.</summary>
public sealed class LoadingSong : GalleryScene
{
    public override void Build()
    {
        Kestrine.Screens.Shell.GameStart.Begin();
        var loading = AppContext.Instance.Container.Resolve<LoadingScreenController>()!;
        loading.Show(LoadingScreenType.RhythmGame, data: LoadingScreenDataProvider.CreateForBeatmap(
            Config.SongConfig.Beatmaps.First(beatmap => beatmap.Song?.idLabel == "tambora_sun")));
    }
}

/// <summary>The loading screen while the game finds songs for the player's new taste.</summary>
public sealed class LoadingTaste : GalleryScene
{
    public override float Duration => 4;

    LoadingScreenController loading = null!;

    public override void Build()
    {
        Kestrine.Screens.Shell.GameStart.Begin();
        SessionContext.Current!.Container.Resolve<Kestrine.Rules.Player.FrontendStateData>()!.SelectedBeatmap =
            Config.SongConfig.Beatmaps.First(beatmap => beatmap.Song?.idLabel == "tambora_sun");
        // The field is set before Show, because the callback given to Show starts Leave, which
        // uses it.
        loading = AppContext.Instance.Container.Resolve<LoadingScreenController>()!;
        loading.Show(
            LoadingScreenType.IntroQuestionnaire, () => Routine.Start(Leave()),
            overrideVantorFactory: SessionContext.Current.Container.Resolve<VantorFactory>());
    }

    System.Collections.IEnumerator Leave()
    {
        loading.SetProgress(0.6f);
        yield return new WaitSeconds(2);
        loading.Hide();
    }
}
