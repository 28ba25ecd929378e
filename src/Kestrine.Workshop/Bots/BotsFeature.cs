using System.Collections;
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

    /// <summary>By now there is a console, whose own feature may come after this one.</summary>
    public override void BindSession(DiVantorContainer container)
    {
        ZephConsole.AddMenu(MenuPath + "Play on", () => Start(new()));
        ZephConsole.AddMenu(MenuPath + "Play as a new player", () => Start(new() { CreateNewProfile = true }));
        ZephConsole.AddMenu(MenuPath + "Play this song", static () => Routine.Start(PlaySong()));
        ZephConsole.AddMenu(MenuPath + "Stop", () => Runner?.Stop());
    }

    /// <summary>With its fingers, from its opening to its end. Somebody else leads there, and back.</summary>
    static IEnumerator PlaySong()
    {
        while (GameAutoRunner.ResolveFromRhythmGameContext<GameController>() is not { } play || !play) yield return null;
        Bot bot = new(DiSceneContext.Current!.Container);
        while (bot.Controller && bot.Controller.CurrentState < GameControllerState.SongCompleteWaitingForResults)
        {
            bot.Play();
            yield return null;
        }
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
