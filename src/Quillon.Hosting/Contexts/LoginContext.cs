namespace Quillon.Hosting.Contexts;

/// <summary>From the login to the logout or restart. Whoever destroys it clears <see cref="Current"/>.</summary>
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
