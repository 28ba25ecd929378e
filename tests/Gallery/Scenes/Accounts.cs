using Kestrine.Game.Start;
using Kestrine.Screens.Accounts;
using Kestrine.Screens.Home;
using Kestrine.Screens.Shell;

namespace Gallery.Scenes;

/// <summary>An account that its player gives up: the question, and what the next start says.</summary>
public class Accounts : GalleryScene
{
    protected virtual string Language => "en";

    public override float Duration => 4;

    public override void Build()
    {
        var session = GameStart.Begin();
        Lang.Language = Language;
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        var app = AppContext.Instance.Container;
        Await(() => SceneObject.FindAll<PlaySongScreen>() is [var home, ..] && home.CanClose());
        At(0.1f, () => app.Resolve<ScreenManager>()!.RequestDialog<RequestAccountDeletionDialog>());
        At(1.5f, () =>
        {
            foreach (var dialog in SceneObject.FindAll<UIDialog>()) dialog.Object.DestroyNow();
            app.Resolve<ErrorHandling>()!.JustShowErrorPopup(new(119), onlyShowIfSpecificExists: true);
        });
        At(3, static () =>
        {
            foreach (var button in SceneObject.FindAll<UIButton>())
                if (button.Object.Name == "Keep") button.OnTapped();
        });
    }
}

public sealed class AccountsArabic : Accounts
{
    protected override string Language => "ar";
}
