using Kestrine.Screens.Home;
using Quillon.UI.Console;
using Vantor;

namespace Kestrine.Workshop.Tests;

public sealed class BotMenuTests : ToolsTest
{
    /// <summary>It lies over all that the bot touches.</summary>
    [Fact]
    public void A_bot_waits_while_somebody_reads_the_console()
    {
        Logger.Init([new ZephConsoleLogger()], 1000);
        var console = ZephConsole.instance!;
        Until(() => GameAutoRunner.FindOpen<Overlay.QAOverlayDialog>());
        GameAutoRunner.FindOpen<Overlay.QAOverlayDialog>()!.Widget.HideVisuals(false);
        console.Visible = true;
        ZephConsole.ActivateMenu("Bot/Play on");
        var bot = BotsFeature.Runner!;
        try
        {
            Assert.False(console.Visible);
            console.Visible = true;
            // Longer than it waits for anything.
            for (var end = Time.Now + 90; Time.Now < end;) Engine.Frame();
            Assert.True(bot.Running, bot.Failure);
            Assert.NotNull(GameAutoRunner.FindOpen<PlaySongScreen>());
            console.Visible = false;
            Until(() => !bot.Running || GameAutoRunner.ResolveFromRhythmGameContext<Kestrine.Play.Flow.GameController>() is { } play && play && play.SongTime > 1);
            // As a frame that takes too long does.
            GameAutoRunner.ResolveFromRhythmGameContext<Kestrine.Play.Flow.GameController>()!.HandlePause();
            // In a song it plays on, and touches nothing of the console.
            console.Visible = true;
            static bool IsTouched() => SceneObject.FindAll<Quillon.UI.Console.Window.ZephConsoleUILogInspector>().Length > 0;
            Until(() => bot.SongsPlayed > 0 || !bot.Running || IsTouched());
            Assert.True(bot.Running, bot.Failure);
            Assert.False(IsTouched());
        }
        finally
        {
            bot.Stop();
            console.Visible = false;
        }
    }
}
