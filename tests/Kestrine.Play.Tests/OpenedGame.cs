using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Screens.FirstRun;
using Kestrine.Screens.Home;
using Kestrine.Screens.Shell;
using Kestrine.Screens.Tutorials;
using Vantor.Platforms;

namespace Kestrine.Play.Tests;

/// <summary>Runs the whole game without a window, from its first frame on, and taps its buttons.</summary>
public abstract class OpenedGame : IDisposable
{
    protected readonly HeadlessPlatform platform = new();

    protected OpenedGame()
    {
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
        Vantor.Graphics.Drawing.IsOn = false;
    }

    protected static DiContainer App => AppContext.Instance.Container;

    protected static T? Shown<T>() where T : UIScreen => GameAutoRunner.FindOpen<T>();

    /// <summary>Waits until a screen of this type is open and can be touched.</summary>
    protected static T Await<T>() where T : UIScreen
    {
        Eventually.Await(
            static () => AppContext.Exists && Shown<T>() != null && !App.Resolve<InteractionLocker>()!.Locked, Engine.Frame,
            $"{typeof(T).Name} never came.");
        return Shown<T>()!;
    }

    protected static void Tap(UIButton button) => Finger.TapNow(button);

    protected static PlaySongScreen OpenMenus()
    {
        Prefs.SetInt("privacyNoticeAccepted", 1);
        GameStart.Open();
        return LeaveQuestionsOut();
    }

    /// <summary>
    /// Skips the question about the player's taste, starts the first song, and returns to the home screen. New players get songs even if
    /// they don't answer the question.
    /// </summary>
    protected static PlaySongScreen LeaveQuestionsOut()
    {
        Tap(Await<IntroQuestionnaireDialog>().GetInChildren<QuestionnaireVisual>()!.Object.Find("Skip")!.Get<UIButton>()!);
        LearnToPlay();
        Tap(Await<FtueSelectSongScreen>().Object.Find("Play")!.Get<UIButton>()!);
        Await<RhythmGameIntroHUD>();
        var session = SessionContext.Current!.Container;
        // Without this, each restart would lead to the first song's tutorial, since no song has been played.
        session.Resolve<IMorvicClient>()!.Execute(new SetFtueFlag_MorvicAudit(Config.GameConfig.Root)
        {
            Flag = Config.GameConfig.FtueFlags.First(static flag => flag.idLabel == "first-song-due"), Value = false,
        });
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(ComingFromSong: true));
        return Await<PlaySongScreen>();
    }

    /// <summary>Closes the first tutorial. Its button appears only after a while, so that players have time to look.</summary>
    protected static void LearnToPlay()
    {
        var button = Await<InteractionTutorialDialog>().Object.Find("Ok")!;
        Assert.False(button.Active);
        Eventually.Await(() => button.Active, Engine.Frame);
        Tap(button.Get<UIButton>()!);
    }

    public void Dispose()
    {
        Engine.Shutdown();
        // The next test needs the original configuration, which this test may have changed.
        Config.ResetConfigs();
        platform.Dispose();
        GC.SuppressFinalize(this);
    }
}
