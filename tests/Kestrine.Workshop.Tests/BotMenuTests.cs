using Kestrine.Play.Flow;
using Kestrine.Screens.Home;
using Quillon.UI.Console;
using Vantor;

namespace Kestrine.Workshop.Tests;

public sealed class BotMenuTests : ToolsTest
{
    /// <summary>The console covers everything that the bot would touch.</summary>
    [Fact]
    public void An_open_console_stops_a_bot_in_menus_but_not_in_songs()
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
            Until(() => !bot.Running || Play is { } play && play && play.SongTime > 1);
            // Such a long frame pauses the song.
            var step = Time.Step;
            Time.Step = 1.5;
            Engine.Frame();
            Time.Step = step;
            Assert.Equal(GameControllerState.Paused, Play!.CurrentState);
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

    static GameController? Play => GameAutoRunner.ResolveFromRhythmGameContext<GameController>();

    /// <summary>The bot's fingers are on the screen, too, and the game ignores buttons while several are down.</summary>
    [Fact]
    public void Whoever_watches_a_bot_play_can_pause_the_song_and_go_on()
    {
        GameAutoRunner.FindOpen<PlaySongScreen>()!.GetAllInChildren<UIButton>().First(static button => button.Name == "Play").OnTapped();
        Until(static () => Play is { CurrentState: GameControllerState.SongIntro });
        ZephConsole.ActivateMenu("Bot/Play this song");
        for (var pauses = 0; pauses < 3; pauses++)
        {
            var begin = Play!.SongTime;
            Until(() => Play!.SongTime > begin + 2 && Input.AnyTouchDown);
            Tap("Pause");
            Frames(60);
            Assert.Equal(GameControllerState.Paused, Play!.CurrentState);
            Tap("Resume");
            Until(static () => Play!.CurrentState == GameControllerState.Playing);
        }
        Until(static () => Input.AnyTouchDown);
        ZephConsole.ActivateMenu("Bot/Stop");
        Frames(1);
        Assert.False(Input.AnyTouchDown);

        static void Tap(string name) => Finger.TapNow(SceneObject.FindAll<UIButton>().First(button => button.Name == name));
    }
}
