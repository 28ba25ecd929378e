using Kestrine.Play.Flow;
using Kestrine.Screens.Home;
using Quillon.UI.Console;
using Vantor;

namespace Kestrine.Workshop.Tests;

public sealed class BotMenuTests : ToolsTest
{
    /// <summary>In menus, the console covers the buttons that the bot has to press.</summary>
    [Fact]
    public void An_open_console_pauses_a_bot_in_menus_but_not_in_songs()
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
            // Waits longer than any of the bot's usual timeouts.
            for (var end = Time.Now + 90; Time.Now < end;) Engine.Frame();
            Assert.True(bot.Running, bot.Failure);
            Assert.NotNull(GameAutoRunner.FindOpen<PlaySongScreen>());
            console.Visible = false;
            Until(() => !bot.Running || Play is { } play && play && play.SongTime > 1);
            // A frame of 1.5 seconds pauses the song.
            var step = Time.Step;
            Time.Step = 1.5;
            Engine.Frame();
            Time.Step = step;
            Assert.Equal(GameControllerState.Paused, Play!.CurrentState);
            // During a song, the bot goes on playing, and touches nothing in the console.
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

    /// <summary>The bot's fingers are on the screen, too, and the game usually ignores buttons while several fingers are down.</summary>
    [Fact]
    public void A_person_can_pause_and_resume_a_song_that_a_bot_plays()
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
