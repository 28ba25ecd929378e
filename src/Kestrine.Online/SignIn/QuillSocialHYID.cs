using System.Collections;
using System.Text.Json;
using System.Text.Json.Nodes;
using Kestrine.Model.Accounts;
using Kestrine.Online.Accounts;
using Kestrine.Online.Rpc;

namespace Kestrine.Online.SignIn;

/// <summary>
/// Signs in with the account service. In the service's window, the player can bind the game's account to their own, sign in to another one,
/// or sign out. The game applies the change when the window has closed. This class also finds the player's friends in the service.
/// </summary>
public sealed partial class QuillSocialHYID : BaseQuillSocial<QuillSocialUser>, IDisposable
{
    /// <summary>The timeout in seconds for requests that a library or the game's own services should answer at once.</summary>
    const double Patience = 30;

    readonly HYIDAuthProvider provider;
    readonly HYIDCallbacks callbacks;
    readonly ICoroutineRunner coroutineRunner;
    readonly HyidEnvironment hyidEnvironment;
    readonly string game;
    readonly GameEnvironment gameEnvironment;
    string hyidDeepLinkName = "harrowby_id";
    bool isInit, isDisposed, keepsOtherLogins, didBind;
    LoadHarrowbyId? loginDetails;
    // The library sets these on its own thread.
    volatile bool isWindowOpen, isBinding;

    public QuillSocialHYID(
        ILoginManager loginManager, ICoroutineRunner coroutineRunner, HyidEnvironment hyidEnvironment, string game,
        GameEnvironment gameEnvironment)
        : base(loginManager, signInAutomatically: false)
    {
        provider = new(this);
        callbacks = new(this, new(coroutineRunner), imageLoader);
        this.coroutineRunner = coroutineRunner;
        this.hyidEnvironment = hyidEnvironment;
        this.game = game;
        this.gameEnvironment = gameEnvironment;
    }

    RpcServices Server => loginManager.UserService.Parent;
    /// <summary>Null, since the library itself remembers the sign-in.</summary>
    protected override string? AutomaticLoginKey => null;
    /// <summary>Returns the player's name for the account service's window.</summary>
    public Func<string?>? PlayerNameProvider { get; set; }
    /// <summary>Whether the player has asked to bind an account, and the server hasn't answered yet.</summary>
    public bool IsBinding => isBinding;
    /// <summary>Whether the player has bound an account, and the new sign-in hasn't been applied yet.</summary>
    public bool DidBind => didBind;
    public bool IsSyncing { get; private set; }
    public bool IsWindowOpen => isWindowOpen || IsSyncing;

    public override IEnumerator Init()
    {
        if (isInit)
        {
            // Each login attempt calls this again. Changes made in the window take effect only when it has closed.
            if (!IsWindowOpen) SetLocalUser();
            yield break;
        }

        HarrowbyId.Init(hyidEnvironment, game, gameEnvironment);
        HarrowbyId.NotificationsAllowed = true;
        HarrowbyId.SetDelegate(callbacks);
        loginDetails = null;
        SetLocalUser();
        HarrowbyId.GetIngameFriends += GetIngameFriends;
        Server.OnOnline += LoadBadge;

        Logger.InfoCh(QuillSocial.LOGCH, "Initialised V1");
        isInit = true;
        yield return null;
    }

    public void Dispose()
    {
        if (isDisposed) return;
        isDisposed = true;
        HarrowbyId.GetIngameFriends -= GetIngameFriends;
        HarrowbyId.RemoveDelegate(callbacks);
        if (Server) Server.OnOnline -= LoadBadge;
    }

    void SetLocalUser() => LocalUser = HarrowbyId.CurrentAccount is not { } account ? null : new()
    {
        idToken = account.hyidToken, id = TryGetIdFromToken(account.hyidToken), displayName = HarrowbyId.GameAccountNickname,
    };

    /// <summary>
    /// Reads the player's id from the token. A token that contains none is used as the id. The server checks whether the token is valid.
    /// </summary>
    public static string? TryGetIdFromToken(string? idToken)
    {
        if (idToken?.Split('.') is not [_, var claims, ..]) return idToken;
        try
        {
            var content = JsonNode.Parse(TokenUtils.Base64urlDecode(claims))!.AsObject();
            if (!content.TryGetPropertyValue("hyid", out var hyid)) return idToken;
            return hyid is JsonValue value && value.TryGetValue(out string? id) ? id : null;
        }
        catch (Exception e) when (e is FormatException or JsonException or InvalidOperationException or NullReferenceException)
        {
            Logger.WarnCh(QuillSocial.LOGCH, "Failed to parse hyid", e.GetType().Name);
            return idToken;
        }
    }

    // The window

    public void OpenWindow(string link)
    {
        isWindowOpen = true;
        coroutineRunner.StartCoroutine(DoOpenWindow(link));
    }

    IEnumerator DoOpenWindow(string link)
    {
        isWindowOpen = true;
        yield return PrepareOpen();
        didBind = false;
        if (HarrowbyId.IsHere) HarrowbyId.OpenWindow(ForcedView.None, link);
        else isWindowOpen = false;
        yield return WaitAndSync();
    }

    public void PreLoad()
    {
        Logger.InfoCh(QuillSocial.LOGCH, "Preload");
        loginDetails = null;
        coroutineRunner.StartCoroutine(PrepareOpen());
        HarrowbyId.Preload();
    }

    /// <summary>Gives the library the details of the game's account, so that its window offers the right choices.</summary>
    IEnumerator PrepareOpen()
    {
        HarrowbyId.GameAccountToken = null;
        var friendsLoad = coroutineRunner.StartCoroutine(DoLoadIngameFriends(reload: false));
        if (Server.IsOnline)
        {
            if (loginDetails is null or { WasCancelled: true } or { HasReceived: true, WasSuccess: false })
            {
                loginDetails = new();
                loginManager.UserService.Execute(loginDetails);
            }

            var details = loginDetails;
            while (details.IsExecuting) yield return null;
            if (!details.WasSuccess)
            {
                Logger.WarnCh(QuillSocial.LOGCH, "load hyid failed", details.Error?.message ?? "Unknown", details.Error?.code ?? 0);
                yield break;
            }

            // The library's window needs this token to bind the game's account. If that is bound already, and the player only has to sign
            // in, the window gets no token.
            HarrowbyId.GameAccountToken = LocalUser is not null || details.hyid.Length == 0 ? details.gameToken : null;
        }
        else Logger.InfoCh(QuillSocial.LOGCH, "Not online");

        if (PlayerNameProvider is { } getName) HarrowbyId.GameAccountNickname = getName();
        while (friendsLoad is { IsDone: false }) yield return null;
    }

    public bool HasMultipleUsers() => HarrowbyId.AccountsCount > 1;

    public void SwitchAccount()
    {
        if (!HasMultipleUsers()) return;
        HarrowbyId.GameAccountToken = null;
        isWindowOpen = true;
        HarrowbyId.OpenWindow(ForcedView.None, "");
        coroutineRunner.StartCoroutine(WaitAndSync());
    }

    public void WindowDismissed() => isWindowOpen = false;

    // Links

    public void SetDeepLinkName(string name) => hyidDeepLinkName = name;

    public bool WillHandleDeepLink(string? link) => link?.Contains(hyidDeepLinkName, StringComparison.Ordinal) == true;

    public bool HandleDeepLink(string? link)
    {
        if (link is null || !WillHandleDeepLink(link)) return false;
        coroutineRunner.StartCoroutine(OpenWhenOnline(link[link.IndexOf(hyidDeepLinkName, StringComparison.Ordinal)..]));
        return true;
    }

    IEnumerator OpenWhenOnline(string link)
    {
        while (!Server.IsOnline) yield return null;
        yield return DoOpenWindow(link);
    }

    // After the window has closed

    /// <summary>
    /// Waits, without a timeout, until the player has closed the account service's window, and the server has answered a request to bind
    /// the account. Then applies the player's new sign-in.
    /// </summary>
    internal IEnumerator WaitAndSync()
    {
        IsSyncing = true;
        while (isWindowOpen) yield return null;
        while (isBinding) yield return null;
        SyncLogin();
    }

    void SyncLogin()
    {
        var previous = LocalUser?.idToken;
        SetLocalUser();
        var wasIn = !string.IsNullOrEmpty(previous);
        var isIn = LocalUser is not null;
        Logger.InfoCh(QuillSocial.LOGCH, "was Logged In:", wasIn, "Logged in now:", isIn, "DidBind:", didBind);

        if (!wasIn && isIn && didBind)
        {
            loginDetails = null;
            Logger.InfoCh(QuillSocial.LOGCH, "Login bound");
        }
        else if (!wasIn && isIn)
        {
            Logger.InfoCh(QuillSocial.LOGCH, "Logged in with no binding. assume identity change");
            CompleteSignInChange();
        }
        else if (isIn && LocalUser!.idToken != previous) CompleteSignInChange();
        else if (!isIn && (wasIn || didBind)) CompleteSignOut();

        didBind = false;
        IsSyncing = false;
    }

    public void CompleteSignInChange()
    {
        loginDetails = null;
        loginManager.OnIdentityChanged();
    }

    void CompleteSignOut()
    {
        loginDetails = null;
        HarrowbyId.GameAccountToken = null;
        if (!keepsOtherLogins) loginManager.SignOut(static other => other.LoginBy != LoginBy.HYID);
        keepsOtherLogins = false;
        loginManager.ShowPlayerLogin();
    }

    /// <summary>
    /// Makes <see cref="WaitAndSync"/> wait until the server has answered the request to bind the account. Called on the library's thread.
    /// </summary>
    internal void BindAccount() => isBinding = true;

    /// <summary>Asks the server to bind the account that the player has chosen, and tells the library whether this has succeeded.</summary>
    internal IEnumerator BindAccountRpc(string token, string hyidToken)
    {
        // Not set by BindAccount: if SyncLogin ran before this method, it would treat the player as signed out.
        didBind = true;

        AttachHarrowbyId command = new(hyidToken);
        try { yield return loginManager.UserService.ExecuteTask(command); }
        finally
        {
            if (command.WasSuccess) HarrowbyId.AccountBound(token, hyidToken);
            else
            {
                Logger.WarnCh(QuillSocial.LOGCH, "HYID account binding failed");
                HarrowbyId.RefuseBinding();
                didBind = false;
            }
            isBinding = false;
        }
    }

    public override IEnumerator UserRequestedLogin()
    {
        yield return DoOpenWindow("");
        Logger.InfoCh(QuillSocial.LOGCH, "Finished user requested login");
    }

    public override IEnumerator UserRequestedLogout()
    {
        HarrowbyId.LogOut();
        yield return WaitAndSync();
    }

    public override void SystemRequestedLogout()
    {
        HarrowbyId.LogOut();
        coroutineRunner.StartCoroutine(WaitAndSync());
    }

    /// <summary>
    /// Signs the player out of the account service and asks them to log in again, since the server refused their token. The device's own
    /// login is kept: for some players it is the only other way into their account.
    /// </summary>
    public override void SystemRequestedNewToken()
    {
        keepsOtherLogins = true;
        HarrowbyId.LoginFailed(HarrowbyId.LOGIN_ERROR_INVALID_TOKEN);
        base.SystemRequestedNewToken();
    }

    public void ShowPlayerLogin() => loginManager.ShowPlayerLogin();
    public override SocialAuthProvider GetAuthTokenProvider() => provider;
}

public sealed class HYIDAuthProvider(QuillSocialHYID social) : BaseSocialAuthProvider<QuillSocialUser, QuillSocialHYID>(social)
{
    const string NoToken = "HFFBHIODCJHHOZ";

    /// <summary>For tests: sends a false token, which the server has to refuse.</summary>
    public static bool CorruptToken { get; set; }

    public override LoginBy LoginBy => LoginBy.HYID;
    public override bool IsCrossDevice => true;

    public override void Populate(AllInOneLoginCommand command)
    {
        if (LoginPrefs.ShowPlayerLogin) platform!.ShowPlayerLogin();
        UsedLastLogin = platform!.LocalUser is { idToken.Length: > 0 };
        if (UsedLastLogin) command.SetHYID(CorruptToken ? NoToken : platform.LocalUser!.idToken!);
    }
}

/// <summary>The callbacks for the library, which calls them on its own thread.</summary>
sealed class HYIDCallbacks(QuillSocialHYID social, VantorMainThreadDispatcher dispatcher, HYIDImageLoader imageLoader) : IHarrowbyIdDelegate
{
    public void BindAccount(string token, string hyidToken)
    {
        social.BindAccount();
        dispatcher.Enqueue(social.BindAccountRpc(token, hyidToken));
        dispatcher.Enqueue(social.WaitAndSync());
    }

    public void LoadAccount() => dispatcher.Enqueue(social.WaitAndSync());
    public void LogOut() => dispatcher.Enqueue(social.WaitAndSync());

    public void AvatarImage(byte[] data, int width, int height, string avatarString) =>
        dispatcher.Enqueue(() => imageLoader.OnLoaded(data, width, height, avatarString));

    public void Friends(HarrowbyIdFriend[] friends) => dispatcher.Enqueue(social.HYIDFriendsLoaded(friends, notifyChanges: false));
    public void FriendsChanged(HarrowbyIdFriend[] friends) => dispatcher.Enqueue(social.HYIDFriendsLoaded(friends, notifyChanges: true));

    public void ProfileInfoFailed()
    {
        Logger.WarnCh(QuillSocial.LOGCH, "ProfileInfoFailed (used to be FriendsFailed)");
        dispatcher.Enqueue(social.HYIDFriendsFailed);
    }

    public void NotificationBadgeChanged(bool important, int value) =>
        dispatcher.Enqueue(() => social.NotificationBadgeChange(important, value));

    public void WindowDidDismiss()
    {
        social.WindowDismissed();
        dispatcher.Enqueue(social.WaitAndSync());
    }
}

/// <summary>Begins routines on the main thread, in the order in which other threads have asked for them.</summary>
sealed class VantorMainThreadDispatcher(ICoroutineRunner runner)
{
    public void Enqueue(IEnumerator routine) => MainThread.Post(() => runner.StartCoroutine(routine));

    public void Enqueue(Action action)
    {
        Enqueue(Run());

        IEnumerator Run()
        {
            action();
            yield break;
        }
    }
}
