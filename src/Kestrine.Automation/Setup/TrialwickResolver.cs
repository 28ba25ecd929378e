namespace Kestrine.Automation.Setup;

/// <summary>Finds the game's services each time a step needs them, since a restart replaces all of them.</summary>
public sealed class TrialwickResolver
{
    [Inject] readonly DiContainer container = null!;

    public T? Resolve<T>() where T : class =>
        (DiSceneContext.Current is { } play && play ? play.Container.Resolve<T>() : null)
        ?? GameAutoRunner.Resolve<T>() ?? GameAutoRunner.ResolveFromFrontendContext<T>() ?? container.Resolve<T>();

    /// <summary>Finds a service that lives as long as the game.</summary>
    public T? ResolveApp<T>() where T : class => AppContext.Exists ? AppContext.Instance.Container.Resolve<T>() : null;

    /// <summary>Finds a service, or throws if there is none.</summary>
    public T Need<T>() where T : class =>
        Resolve<T>() ?? throw new InvalidOperationException($"The game has no {typeof(T).Name} now");
}
