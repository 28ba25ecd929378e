using System.Buffers.Text;
using System.Text;
using Kestrine.Model.Accounts;
using Kestrine.Tests;
using static Kestrine.Model.Accounts.ReqAllInOneLogin;
using Person = PlayerYear.Server;

namespace Kestrine.Game.Tests.Social;

/// <summary>The test server's accounts, and the logins that open them.</summary>
public sealed class PeerAccountsTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("kestrine-").FullName;
    readonly PeerProcess peer;

    public PeerAccountsTests() => peer = new(folder);

    public void Dispose()
    {
        peer.Dispose();
        Directory.Delete(folder, true);
    }

    static BaseResp LogIn(Person connection, ReqAllInOneLogin login) =>
        connection.AskAccounts(new() { type = ReqRepType.AllInOneLogin, reqAllInOneLogin = login });

    static string Token(string person, string signature) =>
        $"e30.{Base64Url.EncodeToString(Encoding.UTF8.GetBytes($$"""{"hyid":"{{person}}"}"""))}.{signature}";

    [Fact]
    public void A_known_credential_opens_its_account_and_an_unknown_one_creates_an_account()
    {
        using Person connection = new(peer.Port, "Anna");
        var first = LogIn(connection, new());
        var credential = first.respAllInOneLogin!.veskor;
        Assert.Equal(first.clide, LogIn(connection, new() { veskor = credential }).clide);
        var stranger = LogIn(connection, new() { veskor = first.clide });
        Assert.NotEqual(first.clide, stranger.clide);
        Assert.NotEqual(first.clide, stranger.respAllInOneLogin!.veskor);
        // The server's file doesn't contain the credential, so that its readers can't log in.
        Assert.DoesNotContain(credential, File.ReadAllText(Path.Combine(folder, "accounts")));
        peer.Kill();
        peer.Restart();
        using Person again = new(peer.Port, "Ben");
        Assert.Equal(first.clide, LogIn(again, new() { veskor = credential }).clide);
    }

    [Theory]
    [InlineData(LoginBy.HYID, LoginBy.HYID)]
    [InlineData(LoginBy.HYID, LoginBy.VESKOR)]
    [InlineData(LoginBy.FACEBOOK, LoginBy.FACEBOOK)]
    [InlineData(LoginBy.FACEBOOK, LoginBy.VESKOR)]
    public void Logins_of_two_accounts_conflict_until_one_account_is_chosen_permanently(LoginBy way, LoginBy chosen)
    {
        ReqAllInOneLogin SignIn(string secret) => way == LoginBy.HYID
            ? new() { hyidVerification = Token("sam", secret) } : new() { facebookId = "sam", fbVerification = secret };
        using Person connection = new(peer.Port, "Anna");
        var (device, both) = (LogIn(connection, new()), SignIn("signed"));
        var cloud = LogIn(connection, both);
        (both.veskor, both.migrateLogins) = (device.respAllInOneLogin!.veskor, MigrationType.None);
        Assert.Equal([device.clide, cloud.clide], LogIn(connection, both).respAllInOneLogin!.conflicts.Select(static login => login.clide));

        (both.loginBy, both.migrateLogins) = (chosen, MigrationType.Permanent);
        var kept = chosen == way ? cloud.clide : device.clide;
        Assert.Equal(kept, LogIn(connection, both).clide);
        (both.loginBy, both.migrateLogins) = (LoginBy.UNKNOWN, MigrationType.None);
        Assert.Equal(kept, LogIn(connection, both).clide);
        // A login with a forged signature is refused.
        Assert.Equal(ReqRepStatus.INVALID_TOKEN, LogIn(connection, SignIn("forged")).status);
    }
}
