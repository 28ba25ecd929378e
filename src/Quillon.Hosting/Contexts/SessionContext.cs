namespace Quillon.Hosting.Contexts;

/// <summary>The context of a player's session. The code that destroys it also clears <see cref="Current"/>.</summary>
public sealed class SessionContext : DiContext
{
    public static SessionContext? Current;

    public static bool Exists => Current;

    /// <summary>Creates the context as a child of the login context, or of the app context if there is no login.</summary>
    public static SessionContext Create(IDiInstaller? preInstaller = null) =>
        Create(preInstaller, LoginContext.Current ? LoginContext.Current.Container : AppContext.Instance.Container);

    public static SessionContext Create(IDiInstaller? preInstaller, DiContainer parent)
    {
        if (Exists)
            throw new InvalidOperationException(
                "Not expecting session to exist already!? call Stop() on previous session before starting a new one.");
        var installer = AppLifeCycleSetup.ResourceInstance.SessionInstaller;
        AppLifeCycleSetup.CheckServesMany(installer, nameof(AppLifeCycleSetup.SessionInstaller));
        return Create<SessionContext>(nameof(SessionContext), AppLifeCycleSetup.ListOf(preInstaller, installer), parent);
    }

    protected override void OnCreated()
    {
        Current = this;
        Object.Persistent = true;
        base.OnCreated();
    }

    protected override void InstallInstallers()
    {
        Container.Bind<ICoroutineRunner>().And<SessionCoroutineRunner>().From<VantorSessionCoroutineRunner>();
        base.InstallInstallers();
    }
}
