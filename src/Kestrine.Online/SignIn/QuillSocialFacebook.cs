/*
 * Turns a login held by Facebook's library into a local user, whose id and token then go into the
 * game's own login command. There are two modes: if tracking is refused, the user is read from the
 * library's profile and signed token without a request; otherwise an access token is used and the
 * names are requested. Init starts the library, picks the mode and drops a login that doesn't fit
 * it, and both it and a login by the player then go through DoLogin. The steps are coroutines that
 * wait on variables set by the library's callbacks. Friends can be fetched only in the second
 * mode, and are then matched to game accounts by the user service.
 */
using System.Collections;
using System.Globalization;
using System.Text;
using System.Text.Json.Nodes;
using Kestrine.Model.Accounts;
using Kestrine.Online.Accounts;
using ErrorCodes = Kestrine.Online.Accounts.ErrorCodes;

namespace Kestrine.Online.SignIn;

public sealed class FBUser : QuillSocialUser
{
    /// <summary>
    /// Filled from the "short_name" field of a request, so it stays null for a user read from a
    /// limited login.
    /// </summary>
    public string? shortName { get; set; }
}

/// <summary>The contents of Facebook's signed token.</summary>
public sealed record FacebookConnectWebToken(string? aud, string? sub, string? name, string? exp)
{
    /// <summary>Returns null if there is no readable token.</summary>
    public static FacebookConnectWebToken? Decode(string? token)
    {
        // The claims are the second of the parts between dots: "a.b.c" gives "b". A null token, or
        // one without a dot, gives null.
        if (token?.Split('.') is not [_, var claims, ..]) return null;
        try
        {
            // Claims that are valid JSON but not an object, such as a list, also give null.
            var read = JsonNode.Parse(TokenUtils.Base64urlDecode(claims)) as JsonObject;
            return read is null ? null : new(Get("aud"), Get("sub"), Get("name"), Get("exp"));
            // Returns any claim as text, even times, which are numbers in the token.
            string? Get(string claim) => read[claim]?.ToString();
        }
        catch (Exception e) when (e is FormatException or System.Text.Json.JsonException) { return null; }
    }

    /// <summary>
    /// Only plain digits are accepted, so a missing, signed or fractional value gives null. The
    /// upper bound is needed because FromUnixTimeSeconds throws beyond the year 9999. For example,
    /// "1700000000" gives 2023-11-14 22:13:20 UTC.
    /// </summary>
    public DateTime? GetExpiryTime() => long.TryParse(exp, NumberStyles.None, CultureInfo.InvariantCulture, out var seconds)
        && seconds < DateTimeOffset.MaxValue.ToUnixTimeSeconds() ? DateTimeOffset.FromUnixTimeSeconds(seconds).UtcDateTime : null;
}

/// <summary>Signs in with Facebook, and finds friends there who play the game.</summary>
public sealed class QuillSocialFacebook : BaseQuillSocial<FBUser>
{
    const string GraphAddress = "https://graph.facebook.com/";
    /// <summary>Timeout in seconds for the initialisation of Facebook's library, and for each request.</summary>
    const double Patience = 30;

    /// <summary>
    /// A limited login doesn't ask for the friends permission, in line with GetFriends, which
    /// refuses to run in that mode.
    /// </summary>
    static readonly string[] Permissions = ["public_profile", "user_friends"], LimitedLoginPermissions = ["public_profile"];

    readonly FacebookAuthProvider authProvider;
    readonly WebImageLoader imageLoader;
    readonly float loginTimeoutSeconds;
    readonly int getNameRetries;
    string? displayNameFallback, shortNameFallback;
    /// <summary>
    /// awaitingInit is true from the start of the library's initialisation until its callback, so
    /// that overlapping callers share one initialisation.
    /// </summary>
    bool awaitingInit, isFetchFriendsFromFB;
    /// <summary>
    /// The mode chosen at the last Init or DoLogin. It isn't read afresh from the library, so a
    /// changed tracking setting takes effect only at the next of these calls.
    /// </summary>
    FacebookLoginTracking loginTracking;

    public QuillSocialFacebook(ILoginManager loginManager, ICoroutineRunner runner, float loginTimeoutSeconds, int nameRetries)
        : base(loginManager, signInAutomatically: false)
    {
        authProvider = new(this);
        imageLoader = new(runner);
        this.loginTimeoutSeconds = loginTimeoutSeconds;
        getNameRetries = nameRetries;
    }

    protected override string AutomaticLoginKey => "QuillSocial_FacebookAutomatic";
    /// <summary>
    /// True only once the user's details are known. FacebookSdk.IsLoggedIn can already be true
    /// before that, while the names are still being requested.
    /// </summary>
    public bool IsLoggedIn => LocalUser is not null;
    public bool IsLimitedLogin => loginTracking == FacebookLoginTracking.Limited;
    /// <summary>Whether the game restarts when the player signs in, since that may change the account.</summary>
    public bool SignInTriggersRestart { get; set; } = true;

    /// <summary>
    /// The names are used when the request for them fails, so they must be set before the login
    /// starts. Only if both are non-null does a failed request count as answered.
    /// </summary>
    public void SetNameFallback(string? displayName, string? shortName)
    {
        displayNameFallback = displayName;
        shortNameFallback = shortName;
    }

    public override SocialAuthProvider GetAuthTokenProvider() => authProvider;
    public override IEnumerator UserRequestedLogin() => DoLogin(wasStartedByUser: true);

    /// <summary>
    /// As an iterator, this logs out only when the coroutine is first advanced, not when the method
    /// is called.
    /// </summary>
    public override IEnumerator UserRequestedLogout()
    {
        DoLogout(wasStartedByUser: true);
        yield break;
    }

    public override void SystemRequestedLogout() => DoLogout(wasStartedByUser: false);

    /// <summary>
    /// Ends without an exception even if the library doesn't start in time, so callers have to
    /// check the library's state afterwards.
    /// </summary>
    IEnumerator EnsureInit()
    {
        Log("Ensure Init", FacebookSdk.IsInitialised, FacebookSdk.IsLoggedIn, awaitingInit);
        if (!FacebookSdk.IsInitialised && !awaitingInit)
        {
            // Set before the call, since a callback that ran within Initialise would otherwise
            // have its false overwritten, and the wait below would last until the timeout.
            awaitingInit = true;
            FacebookSdk.Initialise(() => awaitingInit = false);
        }
        yield return Routine.WaitUntil(() => !awaitingInit, Patience);
        if (!FacebookSdk.IsInitialised) Log("QuillSocialFacebook Init Failed");
    }

    static void Log(params ReadOnlySpan<object?> values) => Logger.InfoCh(QuillSocial.LOGCH, values);

    public override IEnumerator Init()
    {
        yield return EnsureInit();
        loginTracking = GetLoginTracking();
        Log($"QuillSocialFacebook.Init\n\t{FacebookSdk.IsLoggedIn}{TokenStatus()}");
        // A limited login goes with no access token, and a normal one with an access token. The
        // comparison finds a mismatch: limited with a token (true != false), or normal without one
        // (false != true).
        if (FacebookSdk.IsLoggedIn && IsLimitedLogin != FacebookSdk.AccessToken is null)
        {
            Log("QuillSocialFacebook Log out because " + (IsLimitedLogin ? "we had access token and now need to switch to limited mode"
                : "we are allowing tracking now, and do not have an access token"));
            Forget();
        }
        // && binds first: a login that the library still holds is always taken up, while without
        // one the automatic login must be enabled.
        if (LocalUser is null && AutomaticLoginEnabled || FacebookSdk.IsLoggedIn) yield return DoLogin(wasStartedByUser: false);
        Log("QuillSocialFacebook.Init finished");
    }

    static FacebookLoginTracking GetLoginTracking() =>
        FacebookSdk.IsTrackingRefused ? FacebookLoginTracking.Limited : FacebookLoginTracking.Enabled;

    /// <summary>
    /// Leaves AutomaticLoginEnabled as it is, unlike DoLogout, so a login dropped here can be
    /// followed by a new automatic one.
    /// </summary>
    void Forget()
    {
        LocalUser = null;
        FacebookSdk.LogOut();
    }

    /// <summary>Describes the tokens for the log, without the tokens themselves.</summary>
    string TokenStatus()
    {
        StringBuilder text = new();
        if (!AppendTokens(text)) text.Append("\n\tno auth token available");
        return text.Append("\n\tloginTracking=").Append(loginTracking).ToString();
    }

    /// <returns>Whether there is a signed token.</returns>
    static bool AppendTokens(StringBuilder text)
    {
        // The access token only adds to the text. The result depends on the signed token alone, so
        // the log can describe an access token and still say that no auth token is available.
        if (FacebookSdk.AccessToken is { } access)
            text.Append(CultureInfo.InvariantCulture,
                $"\n\tAccess token for {access.UserId} graphDomain={access.GraphDomain} expiry={access.Expiry:O}"
                + $" perm={string.Join(' ', access.Permissions)}");
        else text.Append("\n\tNo access token");
        if (FacebookConnectWebToken.Decode(FacebookSdk.AuthenticationToken) is not { } token) return false;
        text.Append(CultureInfo.InvariantCulture,
            $"\n\tAuthentication token decoded:  aud={token.aud} sub={token.sub} name={token.name} exp={token.GetExpiryTime():O}");
        return true;
    }

    /// <summary>
    /// Logs in, and tries once more if an existing login turns out to be invalid. A login that the player has started has no timeout.
    /// </summary>
    IEnumerator DoLogin(bool wasStartedByUser)
    {
        Log("QuillSocialFacebook.DoLogin " + (wasStartedByUser ? "started by user" + TokenStatus() : "automatic"));
        if (LocalUser is not null) yield break;

        loginTracking = GetLoginTracking();
        var permissions = IsLimitedLogin ? LimitedLoginPermissions : Permissions;
        // The second pass is reached only if the first began with an existing login that was then
        // dropped. That pass finds the library logged out and asks for a new login.
        for (var pass = 0; pass < 2; pass++)
        {
            var wasLoggedIn = FacebookSdk.IsLoggedIn;
            if (wasLoggedIn) Log("Facebook already logged in");
            else
            {
                var isAnswered = false;
                Log($"{loginTracking}; permissions:{string.Concat(permissions.Select(static permission => "\n\t" + permission))}");
                FacebookSdk.LogIn(loginTracking, permissions, answer =>
                {
                    // Set for errors and cancellation too, as it only ends the wait. Whether the
                    // login worked is judged afterwards from the library's state.
                    isAnswered = true;
                    if (answer.Error is { } error) Logger.WarnCh(QuillSocial.LOGCH, "Failed to login - " + error);
                    else if (answer.Cancelled) Log("login cancelled");
                    else
                    {
                        StringBuilder text = new("Logged in!");
                        AppendTokens(text);
                        Log(text.ToString());
                    }
                });

                for (var deadline = Time.Unscaled + loginTimeoutSeconds; !isAnswered;)
                {
                    // Leaving here skips the step that turns automatic login off, so a timeout
                    // alone doesn't stop the next automatic attempt.
                    if (!wasStartedByUser && Time.Unscaled > deadline)
                    {
                        Logger.WarnCh(QuillSocial.LOGCH, "Facebook login timeout");
                        yield break;
                    }
                    yield return null;
                }
                Log("Finished Facebook auth", FacebookSdk.IsLoggedIn);
            }

            if (IsLimitedLogin) ReadLimitedUser(wasStartedByUser);
            else yield return FetchLocalUserClassicMode(wasStartedByUser);
            if (!wasLoggedIn || FacebookSdk.IsLoggedIn) yield break;
        }
    }

    /// <summary>Reads the player from the signed token of a limited login, which allows no requests.</summary>
    void ReadLimitedUser(bool wasStartedByUser)
    {
        // Without a profile or a token LocalUser stays null, and the player counts as not logged
        // in.
        if (FacebookSdk.Profile is not { } profile || FacebookSdk.AuthenticationToken is not { Length: > 0 } token) return;
        // If the token's expiry can't be read, DateTime.MaxValue stands in, so the token counts as
        // one that doesn't expire.
        LocalUser = new()
        {
            id = profile.UserId, displayName = profile.Name, idToken = token,
            idTokenExpiry = FacebookConnectWebToken.Decode(token)?.GetExpiryTime() ?? DateTime.MaxValue,
            picture = profile.PictureAddress is { Length: > 0 } address ? GetPicture(profile.UserId, address, loadNow: false) : null,
        };
        TellIdentityChanged(wasStartedByUser);
    }

    /// <summary>
    /// Automatic logins don't report a change of identity, so the login during Init can't trigger a
    /// restart.
    /// </summary>
    void TellIdentityChanged(bool wasStartedByUser)
    {
        if (SignInTriggersRestart && wasStartedByUser) loginManager.OnIdentityChanged();
    }

    IEnumerator FetchLocalUserClassicMode(bool wasStartedByUser)
    {
        LocalUser = null;
        yield return EnsureInit();
        if (!FacebookSdk.IsLoggedIn)
        {
            // A login that was refused or cancelled turns automatic login off, so that the player
            // isn't asked again at each start.
            AutomaticLoginEnabled = false;
            yield break;
        }

        Log("Fetching name");
        var displayName = displayNameFallback;
        var shortName = shortNameFallback;
        var isKnown = false;
        // Counts down to zero inclusive, so 2 retries allow 3 requests. As each may wait 30
        // seconds, that is up to 90 seconds.
        for (var tries = getNameRetries; tries >= 0 && !isKnown; tries--)
        {
            FacebookAnswer? answer = null;
            yield return Ask("me?fields=name,short_name", given => answer = given);
            if (answer is not { Cancelled: false, Error: null, Data: { } me })
            {
                Warn("Failed to get user info " + answer?.Error);
                // If both names are known from before, no other try is needed.
                isKnown = displayNameFallback is not null && shortNameFallback is not null;
            }
            else
            {
                displayName = ReadText(me, "name");
                shortName = ReadText(me, "short_name");
                isKnown = true;
            }
        }

        // The token is checked again because the login may have ended while the names were
        // requested. Forgetting the login also makes DoLogin's second pass possible.
        if (!isKnown || FacebookSdk.AccessToken is not { } token)
        {
            Warn("Failed to get user info, triggering signout to prevent a broken login");
            Forget();
            yield break;
        }

        LocalUser = new()
        {
            id = token.UserId, displayName = displayName, shortName = shortName, idToken = token.TokenString, idTokenExpiry = token.Expiry,
            picture = GetPicture(token.UserId, loadNow: false),
        };
        TellIdentityChanged(wasStartedByUser);
    }

    static void Warn(string text) => Logger.WarnWithCode(QuillSocial.LOGCH, ErrorCodes.FBLoginFailed, text);

    /// <summary>
    /// Returns null for a missing field and for one that isn't text: an id given as the number 42
    /// is not converted.
    /// </summary>
    static string? ReadText(JsonObject from, string name) =>
        from[name] is JsonValue value && value.TryGetValue(out string? text) ? text : null;

    /// <summary>Sends a request. If there is no answer in time, the callback isn't called.</summary>
    static IEnumerator Ask(string query, Action<FacebookAnswer> callback)
    {
        // The answer goes into a local variable first, so one that arrives after the timeout is
        // ignored. The caller's own variable then stays null, which it treats as a failure.
        FacebookAnswer? answer = null;
        FacebookSdk.Get(query, given => answer = given);
        yield return Routine.WaitUntil(() => answer is not null, Patience);
        if (answer is { } came) callback(came);
    }

    void DoLogout(bool wasStartedByUser)
    {
        AutomaticLoginEnabled = false;
        Forget();
        // Reported whatever SignInTriggersRestart says, since that setting covers only signing in.
        if (wasStartedByUser) loginManager.OnIdentityChanged();
    }

    public SocialPicture GetPicture(string fbid, bool loadNow) =>
        GetPicture(fbid, $"{GraphAddress}{Uri.EscapeDataString(fbid)}/picture?type=normal", loadNow);

    public SocialPicture GetPicture(string fbid, string address, bool loadNow) => new("fb" + fbid, address, imageLoader, loadNow);

    public override IEnumerator GetFriends(List<FBUser> friendResult, bool loadPictures, bool loadClidesFromUserService)
    {
        // A call made while the pages are loading doesn't wait for them, but returns with
        // friendResult unchanged.
        if (isFetchFriendsFromFB)
        {
            Logger.WarnCh(QuillSocial.LOGCH, "Already fetching friends");
            yield break;
        }

        yield return EnsureInit();
        if (!FacebookSdk.IsLoggedIn || IsLimitedLogin)
        {
            Logger.WarnCh(QuillSocial.LOGCH,
                IsLimitedLogin ? "Limited mode login - can't fetch friends." : "Not logged in to FB. can't fetch friends");
            yield break;
        }

        List<FBUser> friendList = [];
        isFetchFriendsFromFB = true;
        // The finally block clears the flag even if loading throws, as later calls would otherwise
        // be turned away.
        try { yield return FetchFriends(friendList, loadPictures); }
        finally { isFetchFriendsFromFB = false; }
        if (friendList.Count == 0)
        {
            Log("We looked for some friends, but no friends could be found.");
            yield break;
        }

        GetLoginsByLookupsCommand command = new([.. friendList.Select(static friend => friend.id!)], LookupKeyType.Facebook);
        yield return loginManager.UserService.ExecuteTask(command);
        var matched = 0;
        foreach (var friend in friendList)
        {
            // A friend without a matching login keeps an unset clide, but is still among the
            // results.
            if (Array.Find(command.logins, login => login.lookupKey == friend.id) is not { } login) continue;
            friend.clide = login.clide;
            matched++;
        }

        Log("Got", friendList.Count, "friends from Facebook, got", matched, "/", command.logins.Length, "clides back from user service");
        friendResult.AddRange(friendList);
    }

    /// <summary>Loads the player's friends, page by page.</summary>
    IEnumerator FetchFriends(List<FBUser> friendList, bool loadPictures)
    {
        for (var query = "/me/friends/?fields=id,name,short_name"; query is { Length: > 0 };)
        {
            FacebookAnswer? answer = null;
            yield return Ask(query, given => answer = given);
            if (answer is not { Cancelled: false, Error: null, Data: { } page })
            {
                Log(answer is { Cancelled: true } ? "FBGetFriendListCallback was cancelled"
                    : "FBGetFriendListCallback returned an error: " + answer?.Error);
                // Friends from earlier pages stay in the list: if the third page fails, those of
                // the first two are still used.
                yield break;
            }

            // A page without a "data" list counts as empty. Entries without an id are skipped,
            // because the later lookup by id relies on each friend having one.
            foreach (var friend in (page["data"] as JsonArray ?? []).OfType<JsonObject>())
                if (ReadText(friend, "id") is { Length: > 0 } id)
                    friendList.Add(new()
                    {
                        id = id, displayName = ReadText(friend, "name"), shortName = ReadText(friend, "short_name"),
                        picture = GetPicture(id, loadPictures),
                    });

            // The first query is a path, while later ones are whatever "next" holds. A missing
            // "next", or one equal to the current query, ends the loop, so a page that names
            // itself isn't loaded forever.
            query = page["paging"] is JsonObject paging && ReadText(paging, "next") is { } next && next != query ? next : null;
        }
    }
}

public sealed class FacebookAuthProvider(QuillSocialFacebook facebook) : BaseSocialAuthProvider<FBUser, QuillSocialFacebook>(facebook)
{
    public override LoginBy LoginBy => LoginBy.FACEBOOK;
    public override bool IsCrossDevice => true;

    public override void Populate(AllInOneLoginCommand command)
    {
        UsedLastLogin = platform!.LocalUser is { id.Length: > 0 };
        // The token is the signed one in limited mode and the access token otherwise, so the last
        // argument has to tell which kind is sent. With no local user the command is left
        // untouched.
        if (platform.LocalUser is { } user) command.SetFacebookAuthentication(user.id ?? "", user.idToken ?? "", platform.IsLimitedLogin);
    }
}
