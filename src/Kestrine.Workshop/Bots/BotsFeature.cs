using Kestrine.Screens.Home;
using Kestrine.Workshop.Bots;
using Quillon.UI.Console;

[assembly: Feature<BotsFeature>]

namespace Kestrine.Workshop.Bots;

/// <summary>Lets a bot play: from the console, or from the game's start on.</summary>
public sealed class BotsFeature : Feature
{
    const string MenuPath = "Bot/";

    /// <summary>The one that plays now, or did last.</summary>
    public static KestrineAutoRunner? Runner { get; private set; }

    static readonly MarketingGachaAutoRunner filmed = new();

    /// <summary>Not for the app: the console comes later than this feature. What a restart adds again is there already.</summary>
    public override void BindSession(DiVantorContainer container)
    {
        ZephConsole.AddMenu(MenuPath + "Play on", () => Start(new()));
        ZephConsole.AddMenu(MenuPath + "Play as a new player", () => Start(new() { CreateNewProfile = true }));
        ZephConsole.AddMenu(MenuPath + "Film a box", ChooseBoxToFilm);
        ZephConsole.AddMenu(MenuPath + "Stop", () =>
        {
            Runner?.Stop();
            filmed.Stop();
        });
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates) =>
        screens.AddDialog<MarketingGachaSelectDialog>("workshop/marketing_gacha_select_dialog");

    /// <summary>With the song that home shows.</summary>
    static void ChooseBoxToFilm()
    {
        if (GameAutoRunner.FindOpen<PlaySongScreen>() == null) return;
        ZephConsole.instance!.Visible = false;
        GameAutoRunner.Resolve<ScreenManager>()!.RequestDialog<MarketingGachaSelectDialog>(static dialog =>
        {
            dialog.SetUp(GameAutoRunner.ResolveFromFrontendContext<PlaySongScreenModel>()?.CurrentBeatmapTemplate);
            dialog.SelectedGacha = static (box, song) => filmed.StartTest(new(box, song));
        });
    }

    /// <summary>It plays until somebody stops it.</summary>
    public static void Start(KestrineAutoRunnerSetup setup)
    {
        Runner?.Stop();
        Runner = new() { PlaysForever = true };
        Runner.Setup(setup);
        Runner.Start();
    }
}
