/*
 * Holds the one context of the whole application. The Instance getter builds it from the
 * installers in AppLifeCycleSetup, and OnCreated records it in the static field and makes its
 * object persistent.
 */
namespace Quillon.Hosting.Contexts;

public sealed class AppContext : DiContext
{
    static AppContext? instance;

    /// <summary>
    /// Unlike Instance, this doesn't create the context.
    /// </summary>
    public static bool Exists => instance;

    /// <summary>The context, which is created at the first access. Its parent is the bootstrap context, if that has an installer.</summary>
    public static AppContext Instance
    {
        get
        {
            if (instance) return instance;
            var setup = AppLifeCycleSetup.ResourceInstance;
            DiContainer? parent = setup.BootstrapInstaller ? BootstrapContext.Instance.Container : null;
            return Create<AppContext>(nameof(AppContext), AppLifeCycleSetup.ListOf(setup.AppInstaller), parent);
        }
    }

    protected override void OnCreated()
    {
        if (instance && instance != this)
            throw new InvalidOperationException("Multiple AppContexts detected");
        // Set before the base call, so that code run from there finds this context through
        // Instance and doesn't create a second one.
        instance = this;
        Object.Persistent = true;
        base.OnCreated();
    }

    protected override void InstallInstallers()
    {
        Container.Bind<ICoroutineRunner>().And<AppCoroutineRunner>().From<VantorAppCoroutineRunner>();
        base.InstallInstallers();
    }
}
