/*
 * Tests QuillSocialHYID and its helpers against two doubles: AccountServiceDouble stands for the
 * account service and TestGateway for the game's server. The constructor connects both to one
 * RpcServices and starts Init as a coroutine, which goes on as frames run. Tests that need friends
 * first call LogIn, then sign in at the account service and wait for LocalUser, and only then set
 * answer for the lookups. Other tests cover parts that need no login: binding an account, the
 * configuration of the account window, conflict handling, token parsing and the picture cache.
 */
using Kestrine.Model.Accounts;
using Kestrine.Online.Accounts;
using Kestrine.Online.Rpc;
using Kestrine.Online.SignIn;
using Kestrine.Online.Tests.Gateway;
using Kestrine.Tests;
using Quillon.Base;
using Quillon.Base.Logging;
using Vantor.Graphics;

namespace Kestrine.Online.Tests.Accounts;

/// <summary>Tests the sign-in with the account service. Each test sets how the game's own server answers.</summary>
public sealed class SignInTests : EngineTest
{
    readonly AccountServiceDouble service = new();
    readonly TestGateway gateway = new();
    readonly List<BaseReq> asked = [];
    readonly RpcServices services;
    readonly QuillSocialHYID hyid;
    Func<BaseReq, BaseResp> answer = static _ => new();

    public SignInTests()
    {
        gateway.Serve = (header, payload, stream) =>
        {
            var request = ProtoItem.FromBytes<BaseReq>(payload);
            // The request is stored before answer is called, so answer can tell from asked.Count
            // which request it is dealing with.
            lock (asked) asked.Add(request);
            return TestGateway.Answer(stream, header.tokenid, answer(request).ToBytes(), static _ => { });
        };
        services = RpcServices.Create("1.2", new() { NetConfig = new() }, new SimpleMaintenanceListener(), null, LogLevel.Debug);
        UserService users = new();
        services.Register(users);
        LoginManager logins = new(users, null, null, null, "");
        hyid = new(logins, services, HyidEnvironment.Staging, "kestrine", GameEnvironment.Development("test"));
        // Init isn't waited for here. Tests that depend on it run frames until LocalUser is set.
        services.StartCoroutine(hyid.Init());
    }

    public override void Dispose()
    {
        // One test has already disposed hyid when this runs, so its Dispose must tolerate a second
        // call.
        hyid.Dispose();
        services.Object.Destroy();
        service.Dispose();
        base.Dispose();
        gateway.Dispose();
        ServerTime.Instance = new BasicServerTime();
    }

    /// <summary>
    /// Overwrites answer, so a test has to assign its own answer after this call. The login
    /// requests are removed from asked at the end, which lets tests count from zero.
    /// </summary>
    void LogIn()
    {
        answer = static request => new()
        {
            type = request.type, status = ReqRepStatus.OK, clide = "me", respAllInOneLogin = new()
            {
                authenticationTicket = "ticket",
                clide = "me",
                veskor = "credential",
                expiryTime = DateTimeOffset.UtcNow.AddHours(1).ToUnixTimeMilliseconds(),
            },
        };
        var connecting = services.ConnectAsync(new(gateway.EndPoint, new AuthConfig(LoginBy.UNKNOWN, [new VeskorProvider()])), default);
        FramesUntil(() => connecting.IsCompleted);
        lock (asked) asked.Clear();
    }

    /// <summary>
    /// Starts the lookup and runs frames until the coroutine has filled the list. Pictures aren't
    /// loaded, so the requests in asked are lookups only.
    /// </summary>
    List<QuillSocialUser> GetFriends()
    {
        List<QuillSocialUser> friends = [];
        var asking = services.StartCoroutine(hyid.GetFriends(friends, loadPictures: false))!;
        FramesUntil(() => asking.IsDone);
        return friends;
    }

    /// <summary>
    /// The 95 friends are looked up in groups of 40, 40 and 15. The first group yields 39, as
    /// friend0 has no account, the refused second one keeps its 40, and the third yields 15, which
    /// makes 94. On the next call 54 friends are already known, so a single request with the 40
    /// refused ones follows. It is answered, since asked.Count is 4 by then.
    /// </summary>
    [Fact]
    public void Friends_whose_lookup_the_server_refuses_are_kept_and_looked_up_again()
    {
        LogIn();
        service.SignIn("Ada");
        FramesUntil(() => hyid.LocalUser is not null);
        service.Friends.AddRange(Enumerable.Range(0, 95).Select(static i => "friend" + i));
        // Every friend except the first has an account in the game. The server refuses the second request.
        answer = request =>
        {
            lock (asked)
                if (asked.Count == 2) return new() { type = request.type, status = ReqRepStatus.NOT_FOUND };
            return new()
            {
                type = request.type, status = ReqRepStatus.OK, respGetLoginsByClides = new()
                {
                    logins = [.. request.reqGetLoginsByLookups!.keys.Where(static key => key != "id-of-friend0")
                        .Select(static key => new LoginLookupTO { clide = "clide of " + key, lookupKey = key })],
                },
            };
        };
        Assert.Equal(94, GetFriends().Count);
        Assert.Equal([40, 40, 15], asked.Select(static request => request.reqGetLoginsByLookups!.keys.Length));
        service.Friends.RemoveAt(0);
        Assert.All(GetFriends(), static friend => Assert.Equal("clide of " + friend.id, friend.clide));
        Assert.Equal(40, asked[^1].reqGetLoginsByLookups!.keys.Length);
    }

    /// <summary>
    /// Once hyid is disposed, a request to bind is answered with a failure. AccountBound must then
    /// stay silent, even though it is given the same two tokens.
    /// </summary>
    [Fact]
    public void An_account_can_only_be_bound_if_the_account_service_has_asked_for_it()
    {
        hyid.Dispose();
        service.Ask("bindAccount", "game", "token", "a@example.com", true);
        Assert.NotNull(service.LastCall("accountBindingFailed"));
        HarrowbyId.AccountBound("game", "token");
        Assert.Null(service.LastCall("accountBound"));
    }

    [Fact]
    public void The_account_window_receives_the_name_and_language_of_the_player()
    {
        (HarrowbyId.GameAccountNickname, HarrowbyId.Language) = ("Kim", Language.Japanese);
        HarrowbyId.GameAccountToken = "game";
        // The values are compared by position, so a value that is added, removed or moved breaks
        // the test. Japanese is passed on as "jp", and "kestrine", "test" and "staging" match what
        // the constructor gave to hyid.
        var given = ((AccountServiceDouble.Record)service.Ask("getConfig")!).Given;
        Assert.Equal(
            ["game", "Kim", "", 0L, 0L, false, false, "jp", "kestrine", "test", null, null, false, false, "staging", false, true], given);
    }

    /// <summary>
    /// The last column lists what is signed out, in the order of the result. Where HYID is among
    /// the conflicts, the picked login is empty. Enum.Parse would throw on it, so these rows also
    /// show that the player isn't asked and HYID is kept.
    /// </summary>
    [Theory]
    [InlineData("VESKOR HYID", "", "VESKOR")]
    [InlineData("VESKOR FACEBOOK", "FACEBOOK", "VESKOR")]
    [InlineData("VESKOR FACEBOOK", "VESKOR", "FACEBOOK")]
    // If the server names only the login that is kept, all others are signed out.
    [InlineData("HYID", "", "UNKNOWN VESKOR GAME_CENTER GOOGLE_PLAY USERNAME FACEBOOK SIGN_IN_WITH_APPLE SIGN_IN_WITH_GOOGLE")]
    public void All_conflicting_logins_except_one_are_signed_out(string conflicts, string picked, string left)
    {
        ResolveConflict? resolved = null;
        HarrowbyMigrationHandler handler = new((_, choose) => choose(Enum.Parse<LoginBy>(picked)));
        var prompting = services.StartCoroutine(handler.PromptLoginConflicts(
            [.. conflicts.Split(' ').Select(static type => new LoginConflict { type = Enum.Parse<LoginBy>(type) })],
            choice => resolved = choice))!;
        FramesUntil(() => prompting.IsDone);
        Assert.Equal(left, string.Join(' ', resolved!.SignOutOf!));
    }

    /// <summary>
    /// A text that can't be read as a token comes back unchanged: "plain" has no parts, and "!"
    /// isn't a Base64 character. Null stays null, and the second row shows that even a token with
    /// three parts can give null.
    /// </summary>
    [Theory]
    [InlineData("e30.eyJoeWlkIjoiYWRhIn0.x", "ada")]
    [InlineData("e30.eyJoeWlkIjo1fQ.x", null)]
    [InlineData("e30.e30.x", "e30.e30.x")]
    [InlineData("a.!.c", "a.!.c")]
    [InlineData("a.W10.c", "a.W10.c")]
    [InlineData("plain", "plain")]
    [InlineData(null, null)]
    public void The_account_id_is_read_from_a_token(string? token, string? id) =>
        Assert.Equal(id, QuillSocialHYID.TryGetIdFromToken(token));

    /// <summary>Returns a picture in a new colour for each request.</summary>
    sealed class Painter : ImageLoader
    {
        public byte Painted;
        /// <summary>
        /// The callback runs before Load returns. The red value counts the pictures painted so far,
        /// so a repeated value means that the cache was used.
        /// </summary>
        public void Load(string pictureUrl, Action<Texture> OnLoaded) => OnLoaded(new(1, 1, [++Painted, 0, 0, 255]));
    }

    /// <summary>
    /// The second id is the first without slashes and with an underscore added, such as "a/b" and
    /// "ab_", and the two must not share a file. Painting gives 1 and 2, and the next two calls
    /// repeat them from the cache.
    /// </summary>
    [Theory]
    [InlineData("plain-name_1.x")]
    [InlineData("../../escape")]
    [InlineData("a/b")]
    [InlineData("..")]
    [InlineData("")]
    public void Each_picture_is_cached_for_a_week_in_a_file_of_its_own(string id)
    {
        Painter painter = new();
        byte Show(string which)
        {
            byte red = 0;
            // A new SocialPicture is made for each call, so a repeated picture can't come from the
            // object's own memory.
            new SocialPicture(which, "", painter, loadNow: false).Bind(picture => red = picture.ReadPixels()[0]);
            return red;
        }
        Assert.Equal([1, 2, 1, 2], new[] { id, id.Replace("/", "") + "_", id, id.Replace("/", "") + "_" }.Select(Show));
        // Only the data folder is searched, so an id such as "../../escape" that led out of it
        // would leave fewer than two files here.
        var files = Directory.GetFiles(Platform.DataFolder, "*", SearchOption.AllDirectories)
            .Where(static file => Path.GetFileName(file).StartsWith("sp-", StringComparison.Ordinal)).ToList();
        Assert.Equal(2, files.Count);
        // Eight days exceed the week, so the picture is painted again as number 3.
        foreach (var file in files) File.SetLastWriteTimeUtc(file, DateTime.UtcNow.AddDays(-8));
        Assert.Equal(3, Show(id));
        // Both files are damaged because their order doesn't tell which one belongs to the id. The
        // unreadable picture is replaced by number 4.
        File.WriteAllText(files[0], "no picture");
        File.WriteAllText(files[1], "no picture");
        Assert.Equal(4, Show(id));
    }

    [Fact]
    public void Pictures_of_friends_are_loaded_upright()
    {
        LogIn();
        service.SignIn("Ada");
        FramesUntil(() => hyid.LocalUser is not null);
        service.Friends.Add("Ben");
        answer = static request => new()
        {
            type = request.type,
            status = ReqRepStatus.OK,
            respGetLoginsByClides = new() { logins = [new() { clide = "b", lookupKey = "id-of-Ben" }] },
        };
        var ben = GetFriends().Single();
        List<Texture> shown = [];
        // The friends came without pictures, so loading takes further frames after Bind.
        ben.picture!.Bind(shown.Add);
        FramesUntil(() => shown.Count > 0);
        var pixels = shown[0].ReadPixels();
        // The lowest row on the screen is the first one in a texture.
        Assert.True(pixels[0] < pixels[^4]);
    }
}
