using Kestrine.Game.Start;
using Kestrine.Screens.PlayerName;

namespace Gallery.Scenes;

/// <summary>A player takes a name.</summary>
public sealed class PlayerNames : Home
{
    static readonly string[] names = ["", "Ada", "ジャズねこ", "سلمى", "髙橋 გიორგი", "Maximilian 14W"];
    PlayerNameChangeScreen screen = null!;
    bool hasAsked;

    public override float Duration => names.Length + 1;

    public override void Build()
    {
        base.Build();
        // Names come in every script; a session would ask for the device's fonts by itself.
        var app = AppContext.Instance.Container;
        var fonts = app.Resolve<ICoroutineRunner>()!.StartCoroutine(app.Resolve<FontFallbackHandler>()!.SetupFallbackFonts())!;
        Await(() => fonts.IsDone);
        SessionContext.Current!.Container.Resolve<ContextHolder>()!.FrontendContext!.Container.Resolve<ScreenManager>()!.RequestDialog<PlayerNameChangeScreen>();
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
