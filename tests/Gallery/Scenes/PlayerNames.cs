using Kestrine.Game.Developer;
using Kestrine.Game.Start;
using Kestrine.Screens.FirstRun;
using Kestrine.Screens.PlayerName;
using Kestrine.Screens.Shell;

namespace Gallery.Scenes;

/// <summary>The dialog for changing the player's name, with names in several scripts.</summary>
public sealed class PlayerNames : Home
{
    static readonly string[] names = ["", "Ada", "ジャズねこ", "سلمى", "髙橋 გიორგი", "Maximilian 14W"];
    PlayerNameChangeScreen screen = null!;
    bool hasAsked;

    public override float Duration => names.Length + 1;

    public override void Build()
    {
        base.Build();
        // The names need the device's fonts. This scene has to load them, since it skips that step of the game's start.
        var app = AppContext.Instance.Container;
        var fonts = app.Resolve<ICoroutineRunner>()!.StartCoroutine(app.Resolve<FontFallbackHandler>()!.SetupFallbackFonts())!;
        Await(() => fonts.IsDone);
        SessionContext.Current!.Container.Resolve<ContextHolder>()!.FrontendContext!.Container.Resolve<ScreenManager>()!
            .RequestDialog<PlayerNameChangeScreen>();
        Await(() => SceneObject.FindAll<PlayerNameChangeScreen>() is [var dialog, ..] && (screen = dialog).CanClose());
    }

    public override void Update(float time)
    {
        if (time < names.Length - 0.5f) screen.SetName(names[(int)time]);
        else if (!hasAsked)
        {
            hasAsked = true;
            screen.ContinueButtonClicked();
        }
    }
}

/// <summary>The question for the player's name before the menus open. Only testers can enable it.</summary>
public sealed class NameFirst : GalleryScene
{
    CreateProfileScreen screen = null!;

    public override float Duration => 4;

    public override void Build()
    {
        var session = GameStart.Begin();
        DeveloperRun.Begin(typeof(NameFirst).Assembly);
        CheatUtilsAppLevel.SetNeedToSetName(true);
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        Await(() => SceneObject.FindAll<CreateProfileScreen>() is [var dialog, ..] && !(screen = dialog).CanEnter());
        DeveloperRun.End();
    }

    public override void Update(float time)
    {
        if (time < 1.5f || !screen.CanClose()) return;
        screen.SetName("Ada");
        if (time > 2.2f) screen.ContinueButtonClicked();
    }
}
