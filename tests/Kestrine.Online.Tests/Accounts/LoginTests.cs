/*
 * Runs logins through an RpcServices that talks to a TestGateway, while the test class itself
 * plays the game's part as maintenance, migration and deletion handler. A test first assigns
 * answer, then calls LogIn, which connects and runs frames until the attempt has ended. Meanwhile
 * the gateway's handler decodes each request, stores it in asked and sends back what answer
 * returns, and the handler methods note what they were told in heard. The assertions then compare
 * these two lists with the state of the services and the static VeskorProvider. The last test
 * needs no server and covers the stored list of quick logins.
 */
using System.Collections;
using Kestrine.Model.Accounts;
using Kestrine.Online.Accounts;
using Kestrine.Online.Rpc;
using Kestrine.Online.Tests.Gateway;
using Quillon.Base;
using Quillon.Base.Logging;

namespace Kestrine.Online.Tests.Accounts;

/// <summary>Tests logins. Each test sets how the server answers.</summary>
public sealed class LoginTests : EngineTest, IMaintenanceListener, ILoginMigrationHandler, ILoginDeletionHandler
{
    readonly TestGateway gateway = new();
    readonly List<BaseReq> asked = [];
    readonly List<string> heard = [];
    readonly Service cloud = new();
    readonly UserService users = new();
    readonly RpcServices services;
    /// <summary>
    /// The gateway's handler reads this field anew for each request, so a test can assign it after
    /// the constructor has run, but must do so before LogIn.
    /// </summary>
    Func<BaseReq, BaseResp> answer = static _ => new();
    /// <summary>
    /// While this is null, the conflict prompt ends without a choice.
    /// </summary>
    ResolveConflict? choice;
    /// <summary>
    /// HandlePendingDeletion sets this, the login reads it through revokeDeletion, and OnLoggedIn
    /// clears it, so that a later login doesn't revoke again.
    /// </summary>
    bool revoke;

    public LoginTests()
    {
        gateway.Serve = (header, payload, stream) =>
        {
            var request = ProtoItem.FromBytes<BaseReq>(payload);
            lock (asked) asked.Add(request);
            // The answer repeats the token of the request, since the network matches answers to
            // calls by it.
            return TestGateway.Answer(stream, header.tokenid, answer(request).ToBytes(), static _ => { });
        };
        services = RpcServices.Create("1.2", new() { NetConfig = new() }, this, null, LogLevel.Debug);
        services.Register(users);
        services.OnError += error => heard.Add($"error {error.ErrorCode}");
        _ = new LoginManager(users, this, this, null, "");
        // The credentials are static and would otherwise carry over from one test to the next.
        VeskorProvider.Veskor = VeskorProvider.FirstEverVeskor = "";
    }

    public override void Dispose()
    {
        // The services go first, while the engine and the gateway they use still exist.
        services.Object.Destroy();
        base.Dispose();
        gateway.Dispose();
        // The server time is static too, so a new one replaces whatever this test's logins have
        // left in it.
        ServerTime.Instance = new BasicServerTime();
    }

    bool IMaintenanceListener.IgnoreMaintenance => false;
    void IMaintenanceListener.OnSystemInMaintenance() => heard.Add("maintenance");
    void IMaintenanceListener.OnSystemOutOfMaintenance() { }
    void IMaintenanceListener.OnForceUpgrade(VersionInfoTO? info) { }
    void IMaintenanceListener.OnOptionalUpgrade(VersionInfoTO? info) { }

    bool ILoginDeletionHandler.revokeDeletion => revoke;
    void ILoginDeletionHandler.OnLoggedIn() => revoke = false;

    /// <summary>
    /// Agrees to the revocation and lets a frame pass. As startNewAccount isn't called, the login
    /// goes on with the same account.
    /// </summary>
    IEnumerator ILoginDeletionHandler.HandlePendingDeletion(string clide, Action startNewAccount)
    {
        heard.Add("deletion of " + clide);
        revoke = true;
        yield return null;
    }

    /// <summary>
    /// The choice is made one frame after the prompt opens, as a player's would be, so the login
    /// has to wait for the coroutine.
    /// </summary>
    IEnumerator ILoginMigrationHandler.PromptLoginConflicts(LoginConflict[] conflicts, Action<ResolveConflict> onResolveConflict)
    {
        heard.Add("conflict");
        yield return null;
        if (choice is not null) onResolveConflict(choice);
    }

    IEnumerator ILoginMigrationHandler.MigratedAwayShouldStartNewAccount(Action startNewAccount)
    {
        startNewAccount();
        yield return null;
    }

    void ILoginMigrationHandler.HandleMigrationComplete(PermanentMigration migration) => heard.Add(migration.ToString());

    IEnumerator ILoginMigrationHandler.NotifyMigrationOnCooldown(PermanentMigration migration)
    {
        yield return null;
        heard.Add("cooldown");
    }

    /// <summary>A test double of the login with the account service.</summary>
    sealed class Service : AuthProvider
    {
        public string Token = "";
        public override LoginBy LoginBy => LoginBy.HYID;
        public override bool IsCrossDevice => true;
        public override string GetCurrentLoginId() => Token;
        public override void SignOut() => Token = "";
        /// <summary>
        /// Reports a used login only if there is a token. Tests that leave Token empty therefore
        /// log in by the device's credential alone.
        /// </summary>
        public override void Populate(AllInOneLoginCommand command)
        {
            command.SetHYID(Token);
            UsedLastLogin = Token.Length > 0;
        }
    }

    /// <summary>
    /// Builds a successful answer whose ticket expires an hour from now, in Unix milliseconds, so
    /// it stays valid for the whole test.
    /// </summary>
    static BaseResp LetIn(string clide, string veskor) => new()
    {
        type = ReqRepType.AllInOneLogin, status = ReqRepStatus.OK, clide = clide, respAllInOneLogin = new()
        {
            authenticationTicket = "ticket",
            clide = clide,
            veskor = veskor,
            expiryTime = DateTimeOffset.UtcNow.AddHours(1).ToUnixTimeMilliseconds(),
        },
    };

    /// <summary>
    /// Even a refusal names the account. The deletion test relies on this, since its handler is
    /// told the clide "me".
    /// </summary>
    static BaseResp Refuse(ReqRepStatus status) =>
        new() { type = ReqRepType.AllInOneLogin, status = status, clide = "me", respAllInOneLogin = new() };

    void LogIn()
    {
        var connecting = services.ConnectAsync(
            new(gateway.EndPoint, new AuthConfig(LoginBy.UNKNOWN, [new VeskorProvider(), cloud])), default);
        // A failed attempt completes the task as well, so tests of refused logins can use this
        // method and check IsOnline afterwards.
        FramesUntil(() => connecting.IsCompleted);
    }

    /// <summary>
    /// The server hands out a credential only if the request brings none. The file is read right
    /// after the login, before anything is disposed, so a credential that was saved only on
    /// shutdown would fail the test. The log is kept at debug level and still must not contain it.
    /// </summary>
    [Fact]
    public void The_credential_from_the_first_login_of_a_device_is_stored_at_once()
    {
        answer = static request => LetIn("me", request.reqAllInOneLogin!.veskor is { Length: > 0 } known ? known : "credential");
        LogIn();
        Assert.True(services.IsOnline);
        Assert.Equal("me", services.Authentication!.Clide);
        Assert.Contains("credential", File.ReadAllText(Path.Combine(Platform.DataFolder, "prefs.json")));
        AllInOneLoginCommand next = new();
        new VeskorProvider().Populate(next);
        Assert.Equal("credential", next.Veskor);
        Assert.DoesNotContain("credential", string.Concat(services.Log.Commands.Select(static log => log.ToString())));
    }

    /// <summary>
    /// The server refuses every request, so the login has to give up by itself. Eleven requests
    /// lead to a single entry in heard, which means that the repeated attempts aren't reported one
    /// by one.
    /// </summary>
    [Fact]
    public void An_error_is_reported_after_the_server_has_refused_eleven_logins()
    {
        answer = static _ => Refuse(ReqRepStatus.INVALID_TOKEN);
        LogIn();
        Assert.Equal(11, asked.Count);
        Assert.False(services.IsOnline);
        Assert.Single(heard);
    }

    /// <summary>
    /// The first answer lists two conflicting logins, and the choice leads to a second request
    /// marked as permanent. Its answer uses the requested loginBy as clide, so for HYID the player
    /// must end up as "HYID". This proves that the choice reached the server. The two entries in
    /// heard are the conflict and the completed migration.
    /// </summary>
    [Theory]
    [InlineData(LoginBy.HYID)]
    [InlineData(LoginBy.VESKOR)]
    public void The_account_chosen_in_a_login_conflict_is_kept_permanently(LoginBy chosen)
    {
        (VeskorProvider.Veskor, cloud.Token, choice) = ("mine", "theirs", ResolveConflict.MigrateTo(chosen));
        answer = static request =>
        {
            var login = request.reqAllInOneLogin!;
            if (login.migrateLogins == ReqAllInOneLogin.MigrationType.Permanent) return LetIn(login.loginBy.ToString(), "other");
            var conflict = LetIn("", "");
            conflict.respAllInOneLogin!.conflicts =
            [
                new() { type = LoginBy.VESKOR, clide = "a" },
                new() { type = LoginBy.HYID, clide = "b" },
            ];
            return conflict;
        };
        LogIn();
        Assert.Equal(chosen.ToString(), services.Authentication!.Clide);
        Assert.Equal(2, heard.Count);
        Assert.StartsWith("Migrating To " + chosen, heard[1]);
        // The device keeps its own credential, since the new one belongs to the chosen login.
        Assert.Equal("mine", VeskorProvider.Veskor);
    }

    /// <summary>
    /// The first answer has status OK and names an account, but also a conflict. The refusal of the
    /// second request must therefore undo or withhold that login, and no migration may be
    /// announced.
    /// </summary>
    [Fact]
    public void The_player_is_not_logged_in_if_the_server_refuses_the_chosen_account()
    {
        (VeskorProvider.Veskor, cloud.Token, choice) = ("mine", "theirs", ResolveConflict.MigrateTo(LoginBy.HYID));
        answer = static request =>
        {
            if (request.reqAllInOneLogin!.migrateLogins == ReqAllInOneLogin.MigrationType.Permanent)
                return Refuse(ReqRepStatus.ACCOUNT_SINGLE_RESTRICTED);
            var conflict = LetIn("me", "mine");
            conflict.respAllInOneLogin!.conflicts = [new() { type = LoginBy.HYID, clide = "b" }];
            return conflict;
        };
        LogIn();
        Assert.False(services.IsOnline);
        Assert.DoesNotContain(heard, static line => line.StartsWith("Migrating", StringComparison.Ordinal));
    }

    /// <summary>
    /// The first request is refused, the handler sets revoke, and the next request carries
    /// revokePendingDeletions and is let in. OnLoggedIn then clears the flag.
    /// </summary>
    [Fact]
    public void A_pending_account_deletion_is_revoked_once()
    {
        answer = static request => request.reqAllInOneLogin!.revokePendingDeletions
            ? LetIn("me", "credential") : Refuse(ReqRepStatus.PENDING_ACCOUNT_DELETION);
        LogIn();
        Assert.True(services.IsOnline);
        Assert.Equal(["deletion of me"], heard);
        Assert.False(revoke);
    }

    [Fact]
    public void The_last_twenty_quick_logins_are_kept_unless_their_file_is_damaged()
    {
        QuickLogins logins = new();
        for (var day = 1; day <= 25; day++)
            logins.AddLogin(
                new() { username = $"player {day}", environment = "peer", lastUsed = new(2024, 3, day, 10, 15, 0, DateTimeKind.Utc) });
        // Each check creates a new QuickLogins, so it sees what was written to the file and not
        // what the first object holds in memory.
        Assert.Equal("player 25", new QuickLogins().Logins[0].username);
        Assert.Equal(QuickLogins.MAX_LOGINS, new QuickLogins().Logins.Length);
        Assert.Contains("\"2024-03-25T10:15:00Z\"", File.ReadAllText(logins.QuickLoginInfos));
        // Null entries are skipped, and the valid one between them survives.
        File.WriteAllText(logins.QuickLoginInfos, """[null,{"username":"Ada"},null]""");
        Assert.Equal("Ada", Assert.Single(new QuickLogins().Logins).username);
        // The pattern also matches files beside the main one whose names merely start the same, so
        // no second copy can supply the list. Damaged files must give an empty list, not an
        // exception.
        foreach (var file in Directory.GetFiles(Path.GetDirectoryName(logins.QuickLoginInfos)!, "l.info*")) File.WriteAllText(file, "{");
        Assert.Empty(new QuickLogins().Logins);
    }
}
