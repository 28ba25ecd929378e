namespace Quillon.Hosting.Contexts;

/// <summary>
/// The context that exists from the login until the logout or restart. The code that destroys it also clears <see cref="Current"/>.
/// </summary>
public sealed class LoginContext : DiContext
{
    public static LoginContext? Current;

    public static bool Exists => Current;

    public static LoginContext Create(IDiInstaller? preInstaller = null)
    {
        if (Exists)
            throw new InvalidOperationException(
                "Not expecting login context to exist already!? call Stop() on previous session before starting a new one.");
        return Create<LoginContext>(nameof(LoginContext), AppLifeCycleSetup.ListOf(preInstaller), AppContext.Instance.Container);
    }

    protected override void OnCreated()
    {
        Current = this;
        Object.Persistent = true;
        base.OnCreated();
    }
}
