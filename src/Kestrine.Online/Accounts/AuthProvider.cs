using System.Collections;
using Kestrine.Model.Accounts;
using Kestrine.Online.Rpc;

namespace Kestrine.Online.Accounts;

/// <summary>A way to log in. It holds a credential, adds it to login requests, and reads a new one from the answer.</summary>
public abstract class AuthProvider
{
    public bool LoadingCredentials { get; private set; }
    /// <summary>Whether the last login included this provider's credential.</summary>
    public bool UsedLastLogin { get; protected set; }

    public abstract LoginBy LoginBy { get; }
    /// <summary>Whether the player can log in to the same account with this provider on other devices, too.</summary>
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
        // The login waits until this is false, so it is reset even if loading fails or is stopped.
        try { yield return DoLoadCredentials(); }
        finally { LoadingCredentials = false; }
    }
}

/// <summary>How a player logs in.</summary>
public sealed class AuthConfig(LoginBy loginBy, AuthProvider[] providers) : IAuthConfig
{
    public LoginBy LoginBy => loginBy;
    /// <summary>The providers, in the order in which they add their credentials to a login.</summary>
    public AuthProvider[] Providers => providers;

    public AuthProvider? GetProvider(LoginBy kind) => Array.Find(providers, provider => provider.LoginBy == kind);
    public T? GetProvider<T>() where T : AuthProvider => providers.OfType<T>().FirstOrDefault();
}
