/*
 * Links the game to the account library, whose classes are found by name through PlatformBridge.
 * Calls from the game go through Library, which creates the instance and registers Answer as its
 * listener. In the other direction, Answer replies to the library's questions from the static
 * properties, and hands its messages to the current delegate through Tell. Binding an account
 * takes both directions: Tell remembers the account and calls the delegate, and the game must then
 * finish with AccountBound or RefuseBinding. Since the library can call on any thread, the shared
 * state is read and written with that in mind.
 */
using Kestrine.Online.Bridge;
using Vantor.Graphics;

namespace Kestrine.Online.SignIn;

/// <summary>The callbacks of the account service. They may be called on any thread.</summary>
public interface IHarrowbyIdDelegate
{
    /// <summary>
    /// Must be followed by HarrowbyId.AccountBound with this same hyidToken, or by RefuseBinding.
    /// The token is empty if the library gave none.
    /// </summary>
    void BindAccount(string token, string hyidToken);
    void LoadAccount();
    void LogOut();
    /// <summary>
    /// The data has four bytes per pixel and begins with the lowest row, as textures do.
    /// </summary>
    void AvatarImage(byte[] data, int width, int height, string avatarString);
    /// <summary>
    /// The friends' app accounts are null here, as they are read for FriendsChanged alone.
    /// </summary>
    void Friends(HarrowbyIdFriend[] friends);
    void FriendsChanged(HarrowbyIdFriend[] friends);
    void ProfileInfoFailed();
    void NotificationBadgeChanged(bool important, int value);
    void WindowDidDismiss();
}

/// <summary>
/// The parent company's account service, which shows a window of its own. Without its library, no player is signed in and the window
/// doesn't open.
/// </summary>
public static class HarrowbyId
{
    public const string LOGIN_ERROR_INVALID_TOKEN = "login_error_invalid_token";
    public const string LOGIN_ERROR_ACCOUNT_NOT_BOUND = "login_error_account_not_bound";
    const string ClassName = "com.harrowby.id.vantor.HarrowbyId", ConfigurationClass = "com.harrowby.id.IdConfiguration",
        FriendClass = "com.harrowby.id.IdIngameFriend";

    /// <summary>
    /// Guards knownClass and harrowbyId, so that two threads can't both create the instance and
    /// register a listener.
    /// </summary>
    static readonly Lock Busy = new();
    static IPlatformObject? knownClass, harrowbyId;
    static HyidEnvironment environment;
    static string? game, gameEnvironment, gameAccountToken;
    static bool notificationsAllowed;
    /// <summary>
    /// Volatile because the game sets it while the library's threads read it.
    /// </summary>
    static volatile IHarrowbyIdDelegate? listener;
    /// <summary>
    /// Set when the library asks to bind an account, and cleared by AccountBound or RefuseBinding.
    /// There is room for one, so a new request replaces an unanswered one.
    /// </summary>
    static InternalAccount? accountToBind;

    // What the account service asks for when it opens its window

    public static string GameSeasonName { get; set; } = "";
    public static long GameSeasonStart { get; set; }
    public static long GameSeasonEnd { get; set; }
    public static bool GameSeasonPassActive { get; set; }
    public static string? GameAccountNickname { get; set; }
    public static string? GameHelpLink { get; set; }
    public static Language Language { get; set; } = Language.English;
    public static bool SfxEnabled { get; set; }
    public static bool GuestAccountFeatureEnabled { get; set; }
    public static bool IngameFriendsEnabled { get; set; } = true;
    public static bool PersonalisedOffersEnabled { get; set; } = true;
    public static bool IsYoungPlayer { get; set; }

    /// <summary>Provides the player's friends in the game. Called on any thread.</summary>
    public static event Func<IngameFriend[]?>? GetIngameFriends;
    /// <summary>
    /// Having a subscriber is what tells the library that the portal is available, so subscribe
    /// only while it can be opened.
    /// </summary>
    public static event Action? OpenSelfHelpPortal;

    /// <summary>
    /// Looks for the class without creating the instance, unlike the members that use Library.
    /// </summary>
    public static bool IsHere => PlatformBridge.FindClass(ClassName) is not null;

    /// <summary>The library's only instance, which is created on the first call.</summary>
    static IPlatformObject? Library
    {
        get
        {
            lock (Busy)
            {
                var found = PlatformBridge.FindClass(ClassName);
                // Without a library, both are null from the start, so this returns null and
                // nothing is created.
                if (found == knownClass) return harrowbyId;
                harrowbyId = found.Call<IPlatformObject>("getInstance");
                // Set before the listener is registered: if the library calls back on this thread
                // during setListener, the lock lets it in again, and it finds the finished
                // instance instead of creating another.
                knownClass = found;
                harrowbyId?.Call("setListener", new PlatformListener(Answer));
                return harrowbyId;
            }
        }
    }

    /// <summary>
    /// Just stores the values. The library fetches them with its getConfig question, so call this
    /// before anything that could make it ask.
    /// </summary>
    public static void Init(HyidEnvironment environment, string game, GameEnvironment gameEnvironment)
    {
        HarrowbyId.environment = environment;
        HarrowbyId.game = game;
        HarrowbyId.gameEnvironment = gameEnvironment.Name;
    }

    public static void SetDelegate(IHarrowbyIdDelegate listener) => HarrowbyId.listener = listener;

    /// <summary>
    /// Does nothing if another delegate has taken over, so an old one that is removed late can't
    /// silence its successor.
    /// </summary>
    public static void RemoveDelegate(IHarrowbyIdDelegate listener)
    {
        if (HarrowbyId.listener == listener) HarrowbyId.listener = null;
    }

    /// <summary>
    /// Each read makes up to four calls into the library, so keep the result rather than reading it
    /// repeatedly.
    /// </summary>
    public static Account? CurrentAccount => Library.Call<IPlatformObject>("getCurrentAccount") is not { } account ? null
        : new(account.Call<string>("getHyidToken"), account.Call<string>("getAppAccount"), account.Call<string>("getError"));

    public static int AccountsCount => Library.Call<int>("getAccountsCount");
    public static string? VersionString => Library.Call<string>("getVersionString");

    public static string? GameAccountToken
    {
        get => gameAccountToken;
        set
        {
            // Kept here as well, because getConfig hands it to the library again.
            gameAccountToken = value;
            Library?.Call("setGameAccountToken", value);
        }
    }

    public static bool NotificationsAllowed
    {
        get => notificationsAllowed;
        set
        {
            notificationsAllowed = value;
            Library?.Call("setNotificationsAllowed", value);
        }
    }

    public static void Preload() => Library?.Call("preload");
    public static void CloseWindow() => Library?.Call("closeWindow");
    public static void LoginFailed(string error) => Library?.Call("loginFailed", error);
    public static void LogOut() => Library?.Call("logOutHyid");
    public static void ClearTutorialComplete() => Library?.Call("clearTutorialComplete");
    public static void RequestProfileInfo() => Library?.Call("requestProfileInfo");
    public static void RequestImageDataForAvatarString(string avatarString) =>
        Library?.Call("requestImageDataForAvatarString", avatarString);
    public static void ClearPlayerCaches() => Library?.Call("clearCaches");
    public static void ClearAssetsFromDisk() => Library?.Call("clearAssetsFromDisk");
    public static void ClearAssetsFromMemoryCache() => Library?.Call("clearAssetsFromMemoryCache");
    public static void ReportProfileName(string name, string hyid) => Library?.Call("reportProfileName", name, hyid);
    public static void ReportProfileImage(string imageUrl, string hyid) => Library?.Call("reportProfileImage", imageUrl, hyid);

    public static void OpenWindow(ForcedView forcedView, string deeplink) => Library?.Call("openWindow", forcedView switch
    {
        ForcedView.Login => "login",
        ForcedView.ProfileSelector => "profile-selector",
        ForcedView.Maintenance => "maintenance",
        ForcedView.InvitePlayers => "invite-players",
        ForcedView.AddFriends => "add-friends",
        ForcedView.ScanCode => "scan-code",
        _ => "",
    }, deeplink);

    /// <summary>
    /// Tells the library that the server has bound an account. If that isn't the one that the library asked to bind, reports a failure.
    /// </summary>
    public static void AccountBound(string token, string hyidToken)
    {
        // Exchange takes and clears the request in one step, so it can be confirmed once at most.
        // A mismatch uses it up too: if A was asked for and B arrives, the binding fails, and a
        // later call with A fails as well.
        if (Interlocked.Exchange(ref accountToBind, null) is { } asked && asked.hyidToken == hyidToken)
            Library?.Call("accountBound", token, asked.hyidToken, asked.email, asked.remember);
        else Library?.Call("accountBindingFailed");
    }

    /// <summary>Tells the library that the account it asked to bind couldn't be bound.</summary>
    public static void RefuseBinding()
    {
        // Cleared first, so that an AccountBound that comes late finds no request and reports a
        // failure.
        accountToBind = null;
        Library?.Call("accountBindingFailed");
    }

    public static Texture CreateTexture2D(byte[] data, int width, int height) => new(width, height, data);

    /// <summary>
    /// Questions are answered from this class's own state, even without a delegate. What remains
    /// are messages, which return null.
    /// </summary>
    static object? Answer(string question, object?[] given)
    {
        switch (question)
        {
            case "getConfig":
                // The arguments are matched by position, so their order must stay that of the
                // library's constructor. They are a snapshot: a property that is changed later
                // shows up at the next getConfig.
                return PlatformBridge.Create(ConfigurationClass,
                    GameAccountToken ?? "", GameAccountNickname ?? "", GameSeasonName, GameSeasonStart, GameSeasonEnd, GameSeasonPassActive,
                    IsYoungPlayer, Language.Code, game, gameEnvironment, null, GameHelpLink, SfxEnabled, GuestAccountFeatureEnabled,
                    environment.VersionSuffix(), environment.ProductionHyidEnabled(), true);
            case "getIngameFriends":
                // Gives null, not an empty array, if there is no subscriber or it returns null.
                // With several subscribers, the result of the last one counts.
                return GetIngameFriends?.Invoke()?.Select(static friend => PlatformBridge.Create(FriendClass, friend.playerId ?? "",
                    friend.harrowbyId, friend.username ?? "", friend.realName, friend.imageUrl, friend.isFacebookFriend)).ToArray();
            case "isSelfHelpPortalAvailable": return OpenSelfHelpPortal is not null;
            case "openSelfHelpPortal":
                OpenSelfHelpPortal?.Invoke();
                return null;
            case "isIngameFriendsEnabled": return IngameFriendsEnabled;
            case "isPersonalisedOffersEnabled": return PersonalisedOffersEnabled;
        }

        // The copy in told can't become null if the delegate is removed on another thread
        // meanwhile, though a delegate may thus still get a call just after its removal. Without a
        // delegate nobody could answer a binding, so it is refused at once, and other messages are
        // dropped.
        if (listener is { } told) Tell(told, question, given);
        else if (question == "bindAccount") Library?.Call("accountBindingFailed");
        return null;
    }

    static void Tell(IHarrowbyIdDelegate listener, string what, object?[] given)
    {
        switch (what)
        {
            case "windowDidDismiss": listener.WindowDidDismiss(); break;
            case "bindAccount" when given is [var token, string hyidToken, var email, var remember]:
                // Must come before the call to the delegate, which may call AccountBound straight
                // away and needs to find the request.
                accountToBind = new(hyidToken, email as string, remember is true);
                listener.BindAccount(token as string ?? "", hyidToken);
                break;
            case "loadAccount": listener.LoadAccount(); break;
            case "logOut": listener.LogOut(); break;
            case "friends": listener.Friends(ReadFriends(given, withAccounts: false)); break;
            case "friendsChanged": listener.FriendsChanged(ReadFriends(given, withAccounts: true)); break;
            case "profileInfoFailed": listener.ProfileInfoFailed(); break;
            case "avatarImageData" when given is [IPlatformObject image]:
                AvatarImageData(image.Call<byte[]>("getData") ?? [], image.Call<int>("getWidth"), image.Call<int>("getHeight"),
                    image.Call<string>("getAvatarString") ?? "");
                break;
            case "setNotificationBadge" when given is [bool important, int count]:
                Logger.Log($"setNotificationBadge important: {important} count: {count}");
                listener.NotificationBadgeChanged(important, count);
                break;
        }
    }

    /// <summary>
    /// Arguments of another shape give an empty array, so the delegate is called all the same.
    /// </summary>
    static HarrowbyIdFriend[] ReadFriends(object?[] given, bool withAccounts)
    {
        if (given is not [IPlatformObject[] friends]) return [];
        return
        [
            .. friends.Select(friend => new HarrowbyIdFriend(
                friend.Call<string>("getHarrowbyId") ?? "", withAccounts ? friend.Call<string>("getAppAccount") : null,
                friend.Call<string>("getName"), friend.Call<string>("getAvatarImage"))),
        ];
    }

    /// <summary>
    /// Flips the picture vertically for the listener. The library's pictures begin with the top row, textures with the lowest.
    /// </summary>
    static void AvatarImageData(byte[] data, int width, int height, string avatarString)
    {
        if (data.Length == 0) return;
        // Four bytes per pixel. The product is a long because an int would overflow: 65536 x 65536
        // would wrap to 0. Past this check, all rows lie within the array.
        if (width <= 0 || height <= 0 || data.Length != (long)width * height * 4)
        {
            Logger.Warn($"AvatarImageData data length {data.Length} doesn't match width and height {width}x{height}");
            return;
        }
        var turned = new byte[data.Length];
        var length = width * 4;
        // For example, with width 2 and height 3 a row has 8 bytes: row 0 goes to offset 16, row 1
        // stays at 8, and row 2 goes to 0.
        for (var row = 0; row < height; row++)
            data.AsSpan(row * length, length).CopyTo(turned.AsSpan((height - 1 - row) * length));
        // Reads the field again, so the picture goes to whichever delegate is set by now, or is
        // dropped if there is none.
        listener?.AvatarImage(turned, width, height, avatarString);
    }
}
