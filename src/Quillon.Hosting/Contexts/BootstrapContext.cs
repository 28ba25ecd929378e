namespace Quillon.Hosting.Contexts;

// The game's services live in five contexts, each the parent of the next: bootstrap, app, login, session, game scene.
// The first two live as long as the process; a restart destroys the others.

public sealed class BootstrapContext : DiContext
{
    static BootstrapContext? instance;

    public static bool Exists => instance;

    /// <summary>The context, which is created at the first access.</summary>
    public static BootstrapContext Instance => instance
        ? instance
        : Create<BootstrapContext>(
            nameof(BootstrapContext), AppLifeCycleSetup.ListOf(AppLifeCycleSetup.ResourceInstance.BootstrapInstaller));

    protected override void OnCreated()
    {
        if (instance && instance != this)
            throw new InvalidOperationException("Multiple BootstrapContexts detected");
        instance = this;
        Object.Persistent = true;
        base.OnCreated();
    }

    protected override void InstallInstallers()
    {
        Container.Bind<ICoroutineRunner>().From<BaseCoroutineRunner>();
        base.InstallInstallers();
    }
}
