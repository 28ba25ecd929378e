/*
 * Puts an optional sign-in step in front of a session. PlayerLogin.Show starts a coroutine that
 * looks for the HYID provider and loads its credentials; with no such provider, or a player who is
 * already signed in, it goes straight to GoOn. Otherwise it creates the screen and calls Setup,
 * then Enter, in that order, because Enter reads the provider that Setup stores. The screen's
 * exits, signed in or not, run through CloseScreen, which ends in the same GoOn.
 */
using System.Collections;
using Kestrine.Game.UI.Loading;
using Kestrine.Model.Accounts;
using Kestrine.Online.Accounts;

namespace Kestrine.Screens.Accounts;

/// <summary>Lets the player sign in to the account service before a session, or play without it.</summary>
public sealed class PlayerLoginUI : UIScreen
{
    [Inject] readonly LoadingScreenController loadingScreenController = null!;

    [Authored] SceneObject LoadingPanel = null!, LoadedPanel = null!;
    [Authored] UIButton loginButton = null!, playWithOutButton = null!;

    LoginPicker loginPicker = null!;
    AuthProvider? loginProvider;

    public void Setup(LoginPicker picker)
    {
        loginPicker = picker;
        loginProvider = PlayerLogin.FindProvider(picker);
        SetDestroyOnTransitionOut(true);
        if (loginProvider is null)
        {
            CloseScreen();
            return;
        }
        loginButton.AddListener(SignIn);
        playWithOutButton.AddListener(ContinueWithoutSigningIn);
    }

    public override void Enter(Action? onTransitionComplete = null)
    {
        Logger.Log("Startup", "PlayerLoginUI::Enter");
        base.Enter(onTransitionComplete);
        // Without a provider, no check is started, and the panels stay as they are.
        if (loginProvider is { } provider) StartRoutine(Check(provider));
    }

    public void SignIn()
    {
        if (loginProvider is { } provider) StartRoutine(SignIn(provider));
    }

    public void ContinueWithoutSigningIn() => CloseScreen();

    void ShowBusy(bool isBusy)
    {
        LoadingPanel.Active = isBusy;
        LoadedPanel.Active = !isBusy;
    }

    IEnumerator Check(AuthProvider provider)
    {
        ShowBusy(true);
        yield return provider.LoadCredentials();
        ShowBusy(false);
        // A player who isn't signed in stays here, with the loaded panel showing, until a button
        // is used.
        if (!provider.IsSignedIn) yield break;
        Logger.Log("Startup", "PlayerLoginUI, already Signed in");
        // The screen can't close before its entrance has ended.
        yield return WaitUntilReady();
        CloseScreen();
    }

    /// <summary>A player who cancels the sign-in can try again, or play without it.</summary>
    IEnumerator SignIn(AuthProvider provider)
    {
        ShowBusy(true);
        yield return provider.SignIn();
        ShowBusy(false);
        if (provider.IsSignedIn) CloseScreen();
    }

    /// <summary>
    /// The order matters: the loading screen comes up first, the screen closes after that, and the
    /// callback passed to Close then continues the login.
    /// </summary>
    void CloseScreen() =>
        loadingScreenController.Show(LoadingScreenType.Default, onComplete: () => Close(() => PlayerLogin.GoOn(loginPicker)));

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Logger.Log("Startup", "PlayerLoginUI::Ondestroy");
    }
}

/// <summary>Opens the login screen if there is a service to sign in to.</summary>
public sealed class PlayerLogin(
    DiContainer app, VantorFactory vantorFactory, ConfigHandle<GameConfig> gameConfig, LoadingScreenController loadingScreenController,
    ICoroutineRunner coroutineRunner) : IPlayerLogin
{
    /// <summary>
    /// Returns null if the picker has no HYID provider, which callers treat as nothing to sign in
    /// to.
    /// </summary>
    public static AuthProvider? FindProvider(LoginPicker picker) =>
        Array.Find(picker.AuthProviders, static provider => provider.LoginBy == LoginBy.HYID);

    /// <summary>
    /// The choice depends on the stored preference alone, not on whether the player signed in, so
    /// declining and signing in lead to the same call.
    /// </summary>
    public static void GoOn(LoginPicker picker)
    {
        if (LoginPrefs.Online) picker.Online();
        else picker.Mock();
    }

    public void Show(LoginPicker loginPicker) => coroutineRunner.StartCoroutine(ShowCoroutine(loginPicker));

    public void ShowConflicts(LoginConflict[] conflicts, Action<LoginBy> picked)
    {
        // If the dialog can't be shown, the device's account is kept. After a switch to another account, it couldn't be reached any more.
        if (!AccountConflictDialog.Show(app, conflicts, picked)) picked(LoginBy.VESKOR);
    }

    IEnumerator ShowCoroutine(LoginPicker picker)
    {
        var provider = FindProvider(picker);
        if (provider is not null) yield return provider.LoadCredentials();
        if (provider is null or { IsSignedIn: true })
        {
            GoOn(picker);
            yield break;
        }

        vantorFactory.InstantiateUITopScreen<PlayerLoginUI>(gameConfig.Data.UIConfig.Screens.PlayerLoginScreen, screen =>
        {
            // If the screen can't be created, the login goes on without it, since nothing else
            // would call the picker.
            if (!screen)
            {
                GoOn(picker);
                return;
            }
            screen.Setup(picker);
            // The loading screen is hidden only in the callback for the end of the entrance, so it
            // isn't taken away while the screen is still coming in.
            screen.Enter(() => loadingScreenController.Hide());
        });
    }
}
