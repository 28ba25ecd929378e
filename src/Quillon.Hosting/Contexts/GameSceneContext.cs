namespace Quillon.Hosting.Contexts;

/// <summary>
/// The context of the menus or of a song. There can be several. The one created last is <see cref="DiSceneContext.Current"/>.
/// </summary>
public sealed class GameSceneContext : DiSceneContext
{
    public static GameSceneContext Create(string name, params IReadOnlyList<IDiInstaller> installers) =>
        Create<GameSceneContext>(name, installers, SessionContainer);

    static DiContainer SessionContainer =>
        SessionContext.Current ? SessionContext.Current.Container : throw new InvalidOperationException("No Session context.");

    protected override DiContainer? GetParentContainer() => SessionContainer;

    protected override void InstallInstallers()
    {
        Container.Bind<ICoroutineRunner>().And<SceneCoroutineRunner>().From<VantorSceneCoroutineRunner>();
        Container.Bind<Signal<PauseResumeOrRestartEvent>>();
        var shared = AppLifeCycleSetup.ResourceInstance.SharedSceneInstaller;
        AppLifeCycleSetup.CheckServesMany(shared, $"{nameof(AppLifeCycleSetup.SharedSceneInstaller)}:");
        Install(shared);
        base.InstallInstallers();
    }
}

/// <summary>Makes the current scene context the parent of a context in a scene.</summary>
public sealed class SceneContextAsParent : ParentDiContainerResource
{
    public override DiContainer GetParentContainer() =>
        DiSceneContext.Current ? DiSceneContext.Current.Container : throw new InvalidOperationException("No scene context.");
}

/// <summary>Makes the current session context the parent of a context in a scene.</summary>
public sealed class SessionContextAsParent : ParentDiContainerResource
{
    public override DiContainer GetParentContainer() =>
        SessionContext.Current ? SessionContext.Current.Container : throw new InvalidOperationException("No Session context.");
}
