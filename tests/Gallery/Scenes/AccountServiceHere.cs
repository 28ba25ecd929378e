/*
 * Starts the game with a simulated account service and shows the screens where players manage
 * their accounts. Build changes the configuration, installs the local services, runs the game's
 * start until the main menu can be used, and then leaves the timed steps to Show, which subclasses
 * replace. Connect and EndSession own the connection and the login context. Clean ends them and
 * restores the default services.
 */
using System.Collections;
using Kestrine.Game.Alone;
using Kestrine.Game.Start;
using Kestrine.Online.Accounts;
using Kestrine.Online.Gateway;
using Kestrine.Online.Rpc;
using Kestrine.Online.SignIn;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Settings;
using Kestrine.Screens.Shell;
using Kestrine.Tests;

namespace Gallery.Scenes;

/// <summary>
/// The game with a simulated account service, and a server that accepts everything. When the scene is open in a window, you can sign in,
/// bind the game to an account, and sign out.
/// </summary>
public class AccountServiceHere : GalleryScene
{
    sealed class Services : LocalServices
    {
        CommsBootstrap? comms;
        QuillSocialHYID? hyid;

        /// <summary>
        /// May run again after a restart for a changed account, so it first ends the previous
        /// session. The login context is only created once the connection routine has finished,
        /// with the same login manager and account object that the connection uses.
        /// </summary>
        public override IEnumerator Connect(DiContainer app)
        {
            EndSession();
            comms = CommsBootstrap.Create(app);
            UserService users = new();
            comms.RegisterService(users);
            LoginManager logins = new(users, null, null, () => app.Resolve<Signal<RestartForHYIDChange_Event>>()!.Dispatch(default), "");
            hyid = new(logins, comms.Services, HyidEnvironment.Staging, "kestrine", GameEnvironment.Development("gallery"));
            yield return comms.Services.Connect(new Login(EndPointConfig.Mock,
                new AuthConfig(Kestrine.Model.Accounts.LoginBy.UNKNOWN, [new TemporaryVeskorProvider(), hyid.GetAuthTokenProvider()])));
            LoginContext.Create(new DiInstallerCallback(container =>
            {
                container.Bind<ILoginManager>().FromInstance(logins);
                container.Bind<QuillSocialHYID>().FromInstance(hyid);
            }));
        }

        public override void EndSession()
        {
            // Each part may be missing, so this can be called before Connect and repeatedly. The
            // fields are cleared at the end, so nothing is closed twice.
            hyid?.Dispose();
            comms?.Close();
            if (LoginContext.Exists) LoginContext.Current!.Object.Destroy();
            (hyid, comms, LoginContext.Current) = (null, null, null);
        }
    }

    /// <summary>
    /// Offered when the scene object is created, before Build, and disposed in Clean.
    /// </summary>
    readonly AccountServiceDouble service = AccountServiceScreen.Offer();

    public override float Duration => 3;

    public override void Build()
    {
        // The game enables friends only in this environment.
        AppConfig.EndPointName = "peer";
        var config = Config.GameConfig.Config;
        // One list with a single entry is assigned to both settings, so a change to it affects
        // both.
        config.HYIDEnabled = config.FacebookEnabled = [new(Config.GameConfig.Root)];
        Config.GameConfig.FtueConfig.socialUnlockedRequirement = null;
        // Has to be in place before GameStart.Begin, which is started below.
        GameStart.Services = new Services();
        DiContainer? session = null;
        Routine.Start(GameStart.Begin(begun => session = begun));
        // Begin hands over the session's container through the callback; nothing below can be
        // resolved until then.
        Await(() => session != null);
        session!.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        // Waits until the home screen exists and can be closed, so that the steps in Show don't
        // meet a menu that is still opening.
        Await(() => SceneObject.FindAll<PlaySongScreen>() is [var home, ..] && home.CanClose());
        Show(session!);
    }

    protected virtual void Show(DiContainer session)
    {
        // The social tab opens almost at once and the account window at 1.6 seconds, which leaves
        // 1.4 of the 3 seconds to show it.
        At(0.05f, static () => DiSceneContext.Current!.Container.Resolve<MainMenuController>()!.Open(MainMenuModel.Tab.Social));
        At(1.6f, () => session.Resolve<QuillSocialHYID>()!.OpenWindow(""));
    }

    public override void Clean()
    {
        // The session is ended through the services that opened it, before they are replaced.
        // SceneCapture calls this after restarting the engine, so the login context may already be
        // gone.
        GameStart.Services.EndSession();
        GameStart.Services = new();
        service.Dispose();
    }
}

/// <summary>The buttons that lead to the player's accounts, in the options and in the settings.</summary>
public sealed class AccountsInOptions : AccountServiceHere
{
    /// <summary>
    /// Replaces the steps of the base scene, but keeps its start and cleanup. The options are
    /// requested first and the settings 1.55 seconds later.
    /// </summary>
    protected override void Show(DiContainer session)
    {
        var screens = session.Resolve<ScreenManager>()!;
        At(0.05f, screens.RequestDialog<OptionsDialog>);
        At(1.6f, screens.RequestDialog<SettingsDialog>);
    }
}
