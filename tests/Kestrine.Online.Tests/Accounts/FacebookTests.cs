/*
 * Runs the Facebook login against a test double that is registered under the name of the platform
 * library. Call answers each request from the fields isLoggedIn, isSilent, isTrackingRefused and
 * answer, which a test sets before it starts a routine, and it records each query. Run then starts
 * a coroutine and advances frames until it is done, as coroutines don't progress without frames.
 * The tests read the result from the login object, the recorded queries and the log.
 */
using System.Collections;
using Kestrine.Online.Accounts;
using Kestrine.Online.Bridge;
using Kestrine.Online.Rpc;
using Kestrine.Online.SignIn;
using Quillon.Base.Logging;
using Kestrine.Online.Gateway;

namespace Kestrine.Online.Tests.Accounts;

/// <summary>Tests logins with Facebook. Each test sets what the test double of Facebook's library does.</summary>
public sealed class FacebookTests : EngineTest
{
    /// <summary>
    /// Has the three parts of a JSON Web Token, with the padding of the middle part removed. The
    /// last part is a readable word, so the test can search the log for it.
    /// </summary>
    static readonly string SignedToken = $"x.{Convert.ToBase64String("""{"sub":"8","exp":1900000000}"""u8).TrimEnd('=')}.SIGNED";

    readonly IDisposable offer;
    readonly RpcServices services;
    readonly QuillSocialFacebook facebook;
    readonly List<string> queries = [];
    bool isLoggedIn, isSilent, isTrackingRefused;
    /// <summary>
    /// Gives the reply to a query; null makes the query fail.
    /// </summary>
    Func<string, string?> answer = static _ => null;

    public FacebookTests()
    {
        // The double is offered before the login object is created, so that it is in place for any
        // call.
        offer = PlatformBridge.Add("FacebookSdk", new PlatformListener(Call));
        services = RpcServices.Create("1.2", new() { NetConfig = new() }, new SimpleMaintenanceListener(), null, LogLevel.Debug);
        UserService users = new();
        services.Register(users);
        // The short timeout and the single retry keep the failing cases quick, and the number of
        // queries expected below depends on that retry.
        facebook = new(new LoginManager(users, null, null, null, ""), services, loginTimeoutSeconds: 2, nameRetries: 1);
        var connecting = services.ConnectAsync(
            new(EndPointConfig.Mock, new AuthConfig(Kestrine.Model.Accounts.LoginBy.UNKNOWN, [new TemporaryVeskorProvider("x")])), default);
        // The connection is completed here, so each test starts with connected services.
        FramesUntil(() => connecting.IsCompleted);
    }

    /// <summary>
    /// The services and the double go first, while the engine that the base class shuts down is
    /// still running.
    /// </summary>
    public override void Dispose()
    {
        services.Object.Destroy();
        offer.Dispose();
        base.Dispose();
    }

    object? Call(string method, object?[] given)
    {
        switch (method)
        {
            case "isInitialised": return true;
            case "isLoggedIn": return isLoggedIn;
            case "logOut":
                isLoggedIn = false;
                return null;
            case "isTrackingRefused": return isTrackingRefused;
            // When isSilent is set, this case is skipped and the default returns null without
            // calling the callback, just like a login that gets no answer.
            case "logIn" when !isSilent:
                // If tracking is refused, the request must say so and ask for one permission
                // instead of two.
                Assert.Equal((isTrackingRefused, isTrackingRefused ? 1 : 2), ((bool)given[0]!, ((string[])given[1]!).Length));
                isLoggedIn = true;
                return ((IPlatformObject)given[2]!).Call("answer", false, "", "");
            // A login without tracking has a profile and a signed token, a normal one only an
            // access token. The guards keep the two apart, so code that asks for the wrong one
            // gets null.
            case "getProfile" when isTrackingRefused && isLoggedIn:
                return new PlatformListener(static (what, _) => what switch { "getUserId" => "8", "getName" => "Ada L", _ => null });
            case "getAuthenticationToken" when isTrackingRefused && isLoggedIn: return SignedToken;
            case "getAccessToken" when isLoggedIn && !isTrackingRefused:
                return new PlatformListener(static (what, _) => what switch
                {
                    "getUserId" => "7",
                    "getToken" => "SECRET",
                    "getExpires" => DateTimeOffset.UtcNow.AddDays(1).ToUnixTimeMilliseconds(),
                    _ => null,
                });
            case "get":
                var query = (string)given[0]!;
                queries.Add(query);
                // The callback gets an error text and a result; the error is empty when there is a
                // reply.
                return ((IPlatformObject)given[1]!).Call("answer", false, answer(query) is null ? "broken" : "", answer(query));
            default: return null;
        }
    }

    void Run(IEnumerator routine)
    {
        var running = services.StartCoroutine(routine)!;
        FramesUntil(() => running.IsDone);
    }

    [Fact]
    public void The_name_and_all_friends_of_a_player_are_available_after_a_login()
    {
        // The first page points to a second one under "more". The entry without an id is left out,
        // while the one without a name is kept, so the ids are 1, 2 and 3.
        answer = static query => query switch
        {
            "me?fields=name,short_name" => """{"name":"Ada L","short_name":"Ada"}""",
            "more" => """{"data":[{"id":"3","name":"C"}]}""",
            _ => """{"data":[{"id":"1","name":"A"},{"name":"nobody"},{"id":"2"}],"paging":{"next":"more"}}""",
        };
        Run(facebook.UserRequestedLogin());
        Assert.Equal(("7", "Ada L", "Ada"), (facebook.LocalUser!.id, facebook.LocalUser.displayName, facebook.LocalUser.shortName));
        List<FBUser> friends = [];
        Run(facebook.GetFriends(friends, loadPictures: false));
        Assert.Equal(["1", "2", "3"], friends.Select(static friend => friend.id));
        AllInOneLoginCommand login = new();
        facebook.GetAuthTokenProvider().Populate(login);
        Assert.Equal(("7", "SECRET"), (login.facebookId, login.facebookVerification));
        // The access token must not appear in the log. The lock is needed because entries can be
        // added while the list is read.
        lock (Logged) Assert.DoesNotContain(Logged, static entry => entry.Message.Contains("SECRET"));
    }

    [Fact]
    public void A_login_sends_no_queries_if_the_player_refuses_tracking()
    {
        isTrackingRefused = true;
        Run(facebook.UserRequestedLogin());
        Assert.True(facebook.IsLimitedLogin);
        // With no queries allowed, the name comes from the profile and the expiry from the "exp"
        // value of the token.
        Assert.Equal(("8", "Ada L", DateTimeOffset.FromUnixTimeSeconds(1900000000).UtcDateTime),
            (facebook.LocalUser!.id, facebook.LocalUser.displayName, facebook.LocalUser.idTokenExpiry));
        AllInOneLoginCommand login = new();
        facebook.GetAuthTokenProvider().Populate(login);
        Assert.Equal(("8", SignedToken, true), (login.facebookId, login.facebookVerification, login.facebookLimitedLoginToken));
        // The request for friends must finish without a query as well.
        Run(facebook.GetFriends([], loadPictures: false, loadClidesFromUserService: true));
        Assert.Empty(queries);
        lock (Logged) Assert.DoesNotContain(Logged, static entry => entry.Message.Contains("SIGNED"));
    }

    [Theory]
    [InlineData(null, false)]
    [InlineData("Ada", true)]
    public void A_player_whose_name_request_fails_is_logged_in_only_if_the_name_is_already_known(string? known, bool expected)
    {
        facebook.SetNameFallback(known, known);
        Run(facebook.UserRequestedLogin());
        // The second value is the state of the double: if the name stays unknown, the player is
        // logged out there too, not only in the game.
        Assert.Equal((expected, expected), (facebook.IsLoggedIn, isLoggedIn));
        // A known name makes a retry unnecessary. Without one there are two queries, the first and
        // its retry.
        Assert.Equal(expected ? 1 : 2, queries.Count);
    }

    [Fact]
    public void Startup_continues_if_the_automatic_login_is_never_answered()
    {
        (isSilent, facebook.AutomaticLoginEnabled) = (true, true);
        // No callback arrives, so the wait for the login has to end by its timeout of two seconds.
        Run(facebook.Init());
        Assert.False(facebook.IsLoggedIn);
    }
}
