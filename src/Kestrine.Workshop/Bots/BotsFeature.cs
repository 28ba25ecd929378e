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

    /// <summary>The bot that is playing, or that played last. Null if there was none yet.</summary>
    public static KestrineAutoRunner? Runner { get; private set; }

    /// <summary>The bot that is being filmed, or that was filmed last. Null if there was none yet.</summary>
    public static GameAutoRunner? Filmed { get; private set; }

    /// <summary>The console's menus are only added here, since the console's own feature may be set up after this one.</summary>
    public override void BindSession(DiVantorContainer container)
    {
        // The fingers that play notes press no buttons, since they would hit those of the overlay.
        if (container.Resolve<EventDispatcher>() is { } ui && ui) ui.LastFinger = Bot.FirstFinger - 1;
        ZephConsole.AddMenu(MenuPath + "Play on", () => Start(new()));
        ZephConsole.AddMenu(MenuPath + "Play as a new player", () => Start(new() { CreateNewProfile = true }));
        ZephConsole.AddMenu(MenuPath + "Play this song", PlaySong);
        ZephConsole.AddMenu(MenuPath + "Film a box", ChooseBoxToFilm);
        // Charts are made with the same song list, so it can't be used for films at the same time.
        if (!AppProfile.IsBeatmappingStartupType) ZephConsole.AddMenu(MenuPath + "Film songs", ChooseSongsToFilm);
        ZephConsole.AddMenu(MenuPath + "Stop", () =>
        {
            Runner?.Stop();
            Filmed?.Stop();
        });
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates) =>
        screens.AddDialog<MarketingGachaSelectDialog>(templates.MarketingGachaSelectDialog);

    /// <summary>Hides the console and the overlay, since a finger can't reach what lies below them.</summary>
    static void HideTools()
    {
        if (ZephConsole.Exists) ZephConsole.instance!.Visible = false;
        if (GameAutoRunner.FindOpen<QAOverlayDialog>() is { } overlay) overlay.Widget.HideVisuals(true);
    }

    /// <summary>Lets a developer choose a box to film, with the song that the home screen shows.</summary>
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

    /// <summary>Restarts the game with the list of songs to film or, if that list is open already, with the home screen.</summary>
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

    /// <summary>Starts a bot for a film, and stops the previous one.</summary>
    public static void Film(GameAutoRunner runner, Action start)
    {
        Filmed?.Stop();
        Filmed = runner;
        start();
    }

    /// <summary>Starts a bot that plays until it is stopped.</summary>
    public static void Start(KestrineAutoRunnerSetup setup)
    {
        Runner?.Stop();
        HideTools();
        Runner = new() { PlaysForever = true };
        Runner.Setup(setup);
        Runner.Start();
    }
}
