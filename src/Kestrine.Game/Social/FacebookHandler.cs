/*
 * Logs the player in and out of Facebook, and keeps the friends found there in step with that.
 * FacebookHandler owns the client and its login state, and the commands reach the client through
 * it. AttemptFacebookLogin_Command lets AppTrackingPopups explain the limits, logs in, sends the
 * token to the server and marks the returned players in SocialPlayers. DisconnectFacebook_Command
 * logs out and clears those marks without waiting for the server. EnsureNoFacebookFriends_Command
 * loads the friends first, and triggers that disconnection only if one of them is marked.
 */
using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.UI.Loading;
using Kestrine.Online.Accounts;
using Kestrine.Online.SignIn;

namespace Kestrine.Game.Social;

/// <summary>Connects the player with Facebook, to find friends there. The player's account in the game isn't affected.</summary>
public sealed class FacebookHandler(
    GameConfig gameConfig, FeatureFlags featureFlags, Requirements requirements, ICoroutineRunner coroutineRunner,
    Signal<FacebookLoginChangedEvent> loginChanged)
{
    const float LoginTimeout = 60;
    const int NameRetries = 1;
    /// <summary>Longest time in seconds to wait for a log-out.</summary>
    const double Patience = 10;

    /// <summary>Null if there is no server, since the login needs one.</summary>
    QuillSocialFacebook? facebook;

    /// <summary>
    /// Has to run before Login or Logout can do anything. Until then, and also without a login
    /// manager, facebook is null, so IsLoggedIn is false and the token, id and picture are null.
    /// </summary>
    [Inject]
    void Begin([Inject(Optional = true)] ILoginManager? loginManager)
    {
        if (loginManager is null) return;
        facebook = new(loginManager, coroutineRunner, LoginTimeout, NameRetries) { SignInTriggersRestart = false };
        // False only if FacebookEnabled is off while DisableFacebookInitWhenFeatureDisabled is on;
        // with both off, the client is still initialised. The client exists in either case, so
        // CanLogIn doesn't depend on this.
        var shouldInit = featureFlags.FacebookEnabled || !featureFlags.DisableFacebookInitWhenFeatureDisabled;
        Logger.LogCh("Social", "shouldInit:", shouldInit, " featureFlags.FacebookEnabled:", featureFlags.FacebookEnabled,
            " featureFlags.DisableFacebookInitWhenFeatureDisabled:", featureFlags.DisableFacebookInitWhenFeatureDisabled);
        if (shouldInit && CanAct) coroutineRunner.StartCoroutine(Initialise(facebook));
    }

    bool CanAct => requirements.IsRequirementsMet(gameConfig.MarketingAutoRunner.AppStartUpTypeIsNotMarketing);
    /// <summary>Whether the player can log in to Facebook here.</summary>
    public bool CanLogIn => facebook is not null && CanAct;
    public bool IsFacebookInitialised { get; private set; }
    public bool IsLoggedIn => facebook is { IsLoggedIn: true };
    public string? AuthToken => facebook?.LocalUser?.idToken;
    public string? FacebookId => facebook?.LocalUser?.id;
    public SocialPicture? Picture => facebook?.LocalUser?.picture;
    public bool IsLimitedLogin => facebook is { IsLimitedLogin: true };
    public FacebookAccessTokenType AuthTokenType => IsLimitedLogin ? FacebookAccessTokenType.Limited : FacebookAccessTokenType.Standard;

    IEnumerator Initialise(QuillSocialFacebook client)
    {
        yield return client.Init();
        // Set when Init's routine has ended; its result isn't looked at here. Logout does nothing
        // before that, while DoLogin doesn't ask for it.
        IsFacebookInitialised = true;
    }

    /// <summary>Starts the login. The routine ends when the player has finished or cancelled it.</summary>
    public Routine? Login() => coroutineRunner.StartCoroutine(DoLogin());

    /// <summary>
    /// A player who is already logged in is logged out first. loginChanged is dispatched only if
    /// the state at the end differs from the one at the start: a successful second login stays
    /// silent, while cancelling it after the log-out reports false.
    /// </summary>
    IEnumerator DoLogin()
    {
        if (facebook is not { } client || !CanAct)
        {
            // Like any login, this one doesn't end within the frame in which it began.
            yield return null;
            yield break;
        }
        var wasLoggedIn = IsLoggedIn;
        if (wasLoggedIn) client.SystemRequestedLogout();
        // Passes at once if nobody is logged in. Otherwise the login begins when the log-out
        // shows, or after 10 seconds even if it doesn't.
        yield return Routine.WaitUntil(() => !IsLoggedIn, Patience);
        yield return client.UserRequestedLogin();
        if (IsLoggedIn != wasLoggedIn) loginChanged.Dispatch(new(IsLoggedIn));
    }

    public void Logout()
    {
        if (facebook is not { } client || !IsFacebookInitialised || !CanAct) return;
        client.SystemRequestedLogout();
        // Unlike DoLogin, this doesn't wait: the event goes out only if the client reports the
        // log-out by the time the call returns. It also goes out if nobody was logged in before.
        if (!IsLoggedIn) loginChanged.Dispatch(new(LoggedIn: false));
    }
}

/// <summary>Logs in to Facebook, and requests that the server finds the player's friends there.</summary>
sealed class AttemptFacebookLogin_Command
    : SignalCommsCommand<AttemptFacebookLoginEvent, RefreshFacebookFriends_Req, RefreshFacebookFriends_Resp>
{
    [Inject] readonly FacebookHandler facebook = null!;
    [Inject] readonly SocialPlayers players = null!;
    [Inject] readonly SocialResponseErrorHandling errors = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly LoadingScreenController loadingScreen = null!;
    [Inject] readonly AppTrackingPopups appTracking = null!;
    [Inject] readonly Signal<SocialConnectionListChanged> listChanged = null!;
    [Inject] readonly Signal<RequestSocialPlayerLoadEvent> loadPlayer = null!;

    protected override RpcType RpcType => RpcType.ConnectToFacebook;

    /// <summary>
    /// Connect starts when the player taps the continue button, or at once if tracking is
    /// authorised or not supported. Because of alsoUndecided, the popup also appears if the device
    /// hasn't asked the player yet.
    /// </summary>
    public override void Execute(AttemptFacebookLoginEvent request) => appTracking.Explain(
        "facebook-signin", () => coroutineRunner.StartCoroutine(Connect(request.ResultCallback)), alsoUndecided: true);

    IEnumerator Connect(Action<bool>? callback)
    {
        yield return loadingScreen.ShowCoroutine(LoadingScreenType.Default);
        yield return facebook.Login();
        if (facebook is { IsLoggedIn: true, AuthToken: { Length: > 0 } token })
        {
            Logger.InfoCh("comms", "AttemptFacebookLogin_Command::Logged into facebook and has auth token."
                + " letting server know via RefreshFacebookFriends_Req with token type:", facebook.AuthTokenType);
            yield return SendRequestAndWait(new(gameConfig.Root) { fbAccessToken = token, fbAccessTokenType = facebook.AuthTokenType });
        }
        else
            Logger.WarnCh(
                "comms", "AttemptFacebookLogin_Command::Not properly logged into facebook... facebook.IsLoggedIn: ", facebook.IsLoggedIn);
        loadingScreen.Hide();
        // A null Response doesn't match the pattern and gives false, as does any error code but 0.
        // HandleResponse judges success separately, by IsErrorCodeSuccessful, so look at both when
        // changing what counts as success.
        callback?.Invoke(Response is { errorCode: 0 });
    }

    protected override void HandleResponse(RefreshFacebookFriends_Resp response)
    {
        Logger.InfoCh("comms", "RefreshFacebookFriends_Resp.errorCode: ", response.errorCode);
        if (!SocialResponseErrorHandling.IsErrorCodeSuccessful(response.errorCode))
        {
            errors.ShowErrorMessage(response.errorCode);
            return;
        }

        Logger.InfoCh("comms", "RefreshFacebookFriends_Resp.friends.Length: ", response.friendClides.Length);
        // The server names friends only by their clide, so the data of each one is requested too.
        // The list signal follows once after the loop, and not at all for an empty answer.
        foreach (var clide in response.friendClides)
        {
            var player = players.GetOrCreatePlayer(clide);
            player.ConnectionType = SocialPlayerConnection.Linked;
            player.AreFacebookFriends = true;
            loadPlayer.Dispatch(new(player));
        }

        if (response.friendClides.Length > 0) listChanged.Dispatch(default);
    }
}

/// <summary>Logs out of Facebook, and removes the friends who were only found there.</summary>
sealed class DisconnectFacebook_Command
    : SignalCommsCommand<DisconnectFacebookEvent, DisconnectFacebookFriends_Req, DisconnectFacebookFriends_Resp>
{
    /// <summary>Seconds after which the caller is called back even without an answer.</summary>
    const double Patience = 10;

    [Inject] readonly FacebookHandler facebook = null!;
    [Inject] readonly SocialPlayers players = null!;
    [Inject] readonly IMorvicClient client = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly Signal<SocialConnectionListChanged> listChanged = null!;

    protected override RpcType RpcType => RpcType.DisconnectFromFacebook;

    /// <summary>
    /// The log-out, the audit command and the removal of friends don't depend on the server's
    /// answer; only OnComplete waits for it. In silent mode the friends keep their marks, and
    /// listChanged isn't dispatched.
    /// </summary>
    public override void Execute(DisconnectFacebookEvent request)
    {
        facebook.Logout();
        client.Execute(new DisconnectFacebook_MorvicAudit(gameConfig.Root));
        if (!request.SilentMode) ForgetFriends();
        if (request.OnComplete is { } onComplete) coroutineRunner.StartCoroutine(Wait(onComplete));
        SendRequest(new(gameConfig.Root));
    }

    void ForgetFriends()
    {
        List<SocialPlayer> connected = [];
        players.GetAllAnyConnectionPlayers(connected);
        foreach (var player in connected.Where(static player => player.AreFacebookFriends))
        {
            player.AreFacebookFriends = false;
            // Checked after the Facebook mark is cleared. A player with another connection keeps
            // the ConnectionType; only one without any gets NoConnection.
            if (!player.AreInAnyWayConnected) player.ConnectionType = SocialPlayerConnection.NoConnection;
            player.DispatchChanged();
        }
        listChanged.Dispatch(default);
    }

    IEnumerator Wait(Action onComplete)
    {
        yield return Routine.WaitUntil(() => Response is not null, Patience);
        // The caller isn't told whether an answer came or the 10 seconds ran out.
        onComplete();
    }

    protected override void HandleResponse(DisconnectFacebookFriends_Resp response) { }
}

/// <summary>After a change of account, removes the friends who were found on Facebook, since they belong to the previous account.</summary>
sealed class EnsureNoFacebookFriends_Command : SignalCommand<EnsureNoFacebookFriends_Event>
{
    [Inject] readonly SocialPlayers players = null!;
    [Inject] readonly Signal<LoadAllSocialFriendsEvent> loadFriends = null!;
    [Inject] readonly Signal<DisconnectFacebookEvent> disconnect = null!;

    public override void Execute(EnsureNoFacebookFriends_Event request) =>
        loadFriends.Dispatch(new(OnlyIfRequired: true, JustRetrieveClides: true, () =>
        {
            Log("friend load complete");
            var hasAny = players.FindPlayer(static player => player.AreFacebookFriends) is not null;
            Log(hasAny ? "facebook friends discovered, disconnecting" : "no facebook friends discovered");
            // DisconnectFacebook_Command handles this, and logs out of Facebook too. SilentMode
            // must be false, since the friends' marks would stay otherwise.
            if (hasAny) disconnect.Dispatch(new(null, SilentMode: false));
        }));

    static void Log(string what) => Logger.LogCh("Social", "Ensuring No facebook friends - " + what);
}
