using System.Collections;
using Kestrine.Model.Accounts;
using Kestrine.Online.Rpc;

namespace Kestrine.Online.Accounts;

/// <summary>One way to log in: holds its credential, puts it into each login, and takes from the answer what it needs.</summary>
public abstract class AuthProvider
{
    public bool LoadingCredentials { get; private set; }
    /// <summary>Whether the last login included this provider's credential.</summary>
    public bool UsedLastLogin { get; protected set; }

    public abstract LoginBy LoginBy { get; }
    /// <summary>Whether it leads to the account from other devices, too.</summary>
    public abstract bool IsCrossDevice { get; }
    public virtual bool IsSignedIn => false;

    public virtual void SignOut() { }

    public virtual IEnumerator SignIn()
    {
        yield return null;
    }

    protected virtual IEnumerator DoLoadCredentials()
    {
        yield return null;
    }

    public abstract void Populate(AllInOneLoginCommand command);
    public abstract string? GetCurrentLoginId();
    public virtual void HandleResult(AllInOneLoginCommand command) { }

    public IEnumerator LoadCredentials()
    {
        LoadingCredentials = true;
        // Also when loading fails or is stopped, since the login waits for it.
        try { yield return DoLoadCredentials(); }
        finally { LoadingCredentials = false; }
    }
}

/// <summary>How a player logs in.</summary>
public sealed class AuthConfig(LoginBy loginBy, AuthProvider[] providers) : IAuthConfig
{
    public LoginBy LoginBy => loginBy;
    /// <summary>In the order in which they add their credentials to a login.</summary>
    public AuthProvider[] Providers => providers;

    public AuthProvider? GetProvider(LoginBy kind) => Array.Find(providers, provider => provider.LoginBy == kind);
    public T? GetProvider<T>() where T : AuthProvider => providers.OfType<T>().FirstOrDefault();
}
