using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Kestrine.Model.Accounts;
using Vantor;

namespace Kestrine.Peer;

[Record]
public partial class AccountsFile : ProtoItem
{
    [F(1, Repeated)] public List<Account> accounts;
}

/// <summary>A player's account, and the logins that lead to it.</summary>
[Record]
public partial class Account : ProtoItem
{
    [F(1)] public string clide;
    [F(2, Repeated)] public List<AccountLogin> logins;
    /// <summary>When the player asked for the account's deletion, in milliseconds since 1970. 0 if none is pending.</summary>
    [F(3)] public long deletionAskedFor;
}

[Record]
public partial class AccountLogin : ProtoItem
{
    [F(1)] public LoginBy kind = LoginBy.UNKNOWN;
    /// <summary>The player's id at the external service, or a developer's user name. Empty for a device's credential.</summary>
    [F(2)] public string id;
    /// <summary>The secret that proves the login, hashed: the file alone doesn't let anyone log in.</summary>
    [F(3)] public byte[]? proof;
}

/// <summary>
/// All accounts, in one file. The signatures of sign-in tokens can't be verified without the real account service. So the server accepts
/// the first signature that it gets for a sign-in, and later only the same one.
/// </summary>
public sealed class Accounts(string path)
{
    static readonly TimeSpan Reconsideration = TimeSpan.FromDays(30);

    readonly List<Account> accounts = SafeFile.Read(path, static bytes => ProtoItem.FromBytes<AccountsFile>(bytes))?.accounts ?? [];
    readonly Lock busy = new();

    /// <summary>Runs work on the accounts under a lock, and saves what it changed before the result is returned.</summary>
    public T Do<T>(Func<Accounts, T> work)
    {
        lock (busy)
        {
            var result = work(this);
            var bytes = new AccountsFile { accounts = accounts }.ToBytes();
            if (!bytes.AsSpan().SequenceEqual(written)) SafeFile.Write(path, written = bytes);
            return result;
        }
    }

    byte[] written = [];

    public Account? Find(string clide) => accounts.Find(account => account.clide == clide);

    public Account Create()
    {
        Account created = new() { clide = Guid.NewGuid().ToString() };
        accounts.Add(created);
        return created;
    }

    public Account? FindByCredential(string credential)
    {
        if (credential.Length == 0) return null;
        var proof = Hash(credential);
        return accounts.Find(
            account => account.logins.Exists(login => login.kind == LoginBy.VESKOR && proof.AsSpan().SequenceEqual(login.proof)));
    }

    public static string IssueCredential(Account account)
    {
        var credential = Convert.ToHexString(RandomNumberGenerator.GetBytes(32));
        Trust(account, credential);
        return credential;
    }

    public static void Trust(Account account, string credential) =>
        account.logins.Add(new() { kind = LoginBy.VESKOR, proof = Hash(credential) });

    public void Forget(string credential)
    {
        var proof = Hash(credential);
        foreach (var account in accounts)
            account.logins.RemoveAll(login => login.kind == LoginBy.VESKOR && proof.AsSpan().SequenceEqual(login.proof));
    }

    public (Account Account, AccountLogin Login)? FindByKey(LoginBy kind, string id)
    {
        foreach (var account in accounts)
            if (account.logins.Find(login => login.kind == kind && login.id == id) is { } login) return (account, login);
        return null;
    }

    public static string? GetKey(Account account, LoginBy kind) => account.logins.Find(login => login.kind == kind)?.id;

    public static void Bind(Account account, LoginBy kind, string id, string secret)
    {
        account.logins.RemoveAll(login => login.kind == kind);
        account.logins.Add(new() { kind = kind, id = id, proof = Hash(secret) });
    }

    public void Unbind(LoginBy kind, string id)
    {
        foreach (var account in accounts) account.logins.RemoveAll(login => login.kind == kind && login.id == id);
    }

    public static bool Proves(AccountLogin login, string secret) =>
        login.proof is { } proof && CryptographicOperations.FixedTimeEquals(proof, Hash(secret));

    /// <summary>Removes accounts whose deletion was requested long enough ago.</summary>
    public void Purge(DateTimeOffset now) => accounts.RemoveAll(account =>
        account.deletionAskedFor > 0 && account.deletionAskedFor < (now - Reconsideration).ToUnixTimeMilliseconds());

    static byte[] Hash(string secret) => SHA256.HashData(Encoding.UTF8.GetBytes(secret));
}

/// <summary>
/// A token of the account service: the id of the sign-in, and the signature. <see cref="Read"/> returns null for anything else.
/// </summary>
public sealed record SignInToken(string Id, string Signature)
{
    public static SignInToken? Read(string token)
    {
        var parts = token.Split('.');
        if (parts.Length != 3 || parts[2].Length == 0) return null;
        try
        {
            var claims = JsonNode.Parse(System.Buffers.Text.Base64Url.DecodeFromChars(parts[1]));
            return claims?["hyid"]?.GetValue<string>() is { Length: > 0 } id ? new(id, parts[2]) : null;
        }
        catch (Exception e) when (e is FormatException or JsonException or InvalidOperationException) { return null; }
    }
}
