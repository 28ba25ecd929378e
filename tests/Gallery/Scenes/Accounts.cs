/*
 * Shows the account dialogs and the sign-in screen in short scenes. Each Build starts the game
 * with GameStart.Begin and then schedules its actions with At, at times within Duration. The
 * deletion scene first goes to the main menu and waits for it, while the other two open their
 * screen straight from the app's container. AccountsArabic runs the deletion scene again and
 * changes just the language.
 */
using Kestrine.Game.Start;
using Kestrine.Model.Accounts;
using Kestrine.Screens.Accounts;
using Kestrine.Screens.Home;
using Kestrine.Screens.Shell;

namespace Gallery.Scenes;

/// <summary>The question before a player's account is deleted, and the message at the next start.</summary>
public class Accounts : GalleryScene
{
    protected virtual string? Language => null;

    public override float Duration => 4;

    public override void Build()
    {
        var session = GameStart.Begin();
        // Comes before the event that leads to the main menu, so that what opens from there on
        // uses this language. Null leaves the current language as it is.
        if (Language != null) Lang.Language = Language;
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        var app = AppContext.Instance.Container;
        // The pattern doesn't match while there is no home screen, so the wait covers both its
        // creation and the moment when it can close.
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
    protected override string? Language => "ar";
}

/// <summary>The choice between two accounts, when the player's sign-in methods lead to different ones.</summary>
public sealed class AccountChoice : GalleryScene
{
    public override float Duration => 2;

    public override void Build()
    {
        GameStart.Begin();
        // Set by the action at 0 and used by the one at 1, so their order matters.
        AccountConflictDialog? dialog = null;
        At(0, () => dialog = AccountConflictDialog.Show(AppContext.Instance.Container,
            [new() { type = LoginBy.VESKOR, clide = "4f0c-88" }, new() { type = LoginBy.HYID, clide = "c1d2-17" }], static _ => { }));
        At(1, () => dialog!.OnPicked(LoginBy.HYID));
    }
}

/// <summary>The screen that offers to sign in to the account service before a session begins.</summary>
public sealed class PlayerLogins : GalleryScene
{
    public override float Duration => 1;

    public override void Build()
    {
        GameStart.Begin();
        At(0, static () => AppContext.Instance.Container.Resolve<VantorFactory>()!.InstantiateUITopScreen<PlayerLoginUI>(
            Config.GameConfig.UIConfig.Screens.PlayerLoginScreen, static screen => screen!.Enter()));
    }
}
