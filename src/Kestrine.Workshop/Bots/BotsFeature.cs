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

    /// <summary>By then there is a console. It keeps these for every session.</summary>
    public override void BindSession(DiVantorContainer container)
    {
        ZephConsole.AddMenu(MenuPath + "Play on", () => Start(new()));
        ZephConsole.AddMenu(MenuPath + "Play as a new player", () => Start(new() { CreateNewProfile = true }));
        ZephConsole.AddMenu(MenuPath + "Stop", () => Runner?.Stop());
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
