using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Workshop.Bots;
using Kestrine.Workshop.Overlay;
using Kestrine.Workshop.SongList;
using Quillon.UI.Console;

[assembly: Feature<BotsFeature>]

namespace Kestrine.Workshop.Bots;

/// <summary>Lets a bot play: from the console, or from the game's start on.</summary>
public sealed class BotsFeature : Feature
{
    const string MenuPath = "Bot/";

    /// <summary>The one that plays now, or did last.</summary>
    public static KestrineAutoRunner? Runner { get; private set; }

    /// <summary>Plays what is filmed.</summary>
    public static GameAutoRunner? Filmed { get; private set; }

    /// <summary>By now there is a console, whose own feature may come after this one.</summary>
    public override void BindSession(DiVantorContainer container)
    {
        // In a song they would press what the overlay shows there.
        if (container.Resolve<EventDispatcher>() is { } ui && ui) ui.LastFinger = Bot.FirstFinger - 1;
        ZephConsole.AddMenu(MenuPath + "Play on", () => Start(new()));
        ZephConsole.AddMenu(MenuPath + "Play as a new player", () => Start(new() { CreateNewProfile = true }));
        ZephConsole.AddMenu(MenuPath + "Play this song", PlaySong);
        ZephConsole.AddMenu(MenuPath + "Film a box", ChooseBoxToFilm);
        // Those who make charts have that list for themselves.
        if (!AppProfile.IsBeatmappingStartupType) ZephConsole.AddMenu(MenuPath + "Film songs", ChooseSongsToFilm);
        ZephConsole.AddMenu(MenuPath + "Stop", () =>
        {
            Runner?.Stop();
            Filmed?.Stop();
        });
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates) =>
        screens.AddDialog<MarketingGachaSelectDialog>(templates.MarketingGachaSelectDialog);

    /// <summary>A finger can't reach what lies below it.</summary>
    static void HideTools()
    {
        if (ZephConsole.Exists) ZephConsole.instance!.Visible = false;
        if (GameAutoRunner.FindOpen<QAOverlayDialog>() is { } overlay) overlay.Widget.HideVisuals(true);
    }

    /// <summary>With the song that home shows.</summary>
    static void ChooseBoxToFilm()
    {
        if (!RecordBoxRunner.AreSlotsShown)
        {
            Logger.Info("Boxes can be filmed at home only, and once it shows their slots: the first song that is played brings them.");
            return;
        }
        HideTools();
        GameAutoRunner.Resolve<ScreenManager>()!.RequestDialog<MarketingGachaSelectDialog>(static dialog =>
        {
            dialog.SetUp(GameAutoRunner.ResolveFromFrontendContext<PlaySongScreenModel>()?.CurrentBeatmapTemplate);
            dialog.SelectedGacha = static (box, song) =>
            {
                MarketingGachaAutoRunner boxes = new();
                Film(boxes, () => boxes.StartTest(new(box, song)));
            };
        });
    }

    /// <summary>The list of songs is there instead of home until the next press.</summary>
    static void ChooseSongsToFilm()
    {
        HideTools();
        SongListFeature.IsForFilms = !SongListFeature.IsForFilms;
        AppConfig.AppStartup = SongListFeature.IsForFilms ? AppConfig.AppStartupType.SongList : AppConfig.AppStartupType.Default;
        GameAutoRunner.Resolve<Signal<RestartEvent>>()!.Dispatch(default);
    }

    static void PlaySong()
    {
        HideTools();
        SongAutoRunner player = new();
        Film(player, player.Start);
    }

    /// <summary>Ends what was being filmed.</summary>
    public static void Film(GameAutoRunner runner, Action start)
    {
        Filmed?.Stop();
        Filmed = runner;
        start();
    }

    /// <summary>It plays until somebody stops it.</summary>
    public static void Start(KestrineAutoRunnerSetup setup)
    {
        Runner?.Stop();
        HideTools();
        Runner = new() { PlaysForever = true };
        Runner.Setup(setup);
        Runner.Start();
    }
}
