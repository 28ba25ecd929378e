namespace Kestrine.Automation.Setup;

/// <summary>Finds the game's services when a step needs them: a restart takes every one of them along.</summary>
public sealed class TrialwickResolver
{
    [Inject] readonly DiContainer container = null!;

    public T? Resolve<T>() where T : class =>
        (DiSceneContext.Current is { } play && play ? play.Container.Resolve<T>() : null)
        ?? GameAutoRunner.Resolve<T>() ?? GameAutoRunner.ResolveFromFrontendContext<T>() ?? container.Resolve<T>();

    /// <summary>What lives as long as the game.</summary>
    public T? ResolveApp<T>() where T : class => AppContext.Exists ? AppContext.Instance.Container.Resolve<T>() : null;

    /// <summary>What a step can't do without.</summary>
    public T Need<T>() where T : class =>
        Resolve<T>() ?? throw new InvalidOperationException($"The game has no {typeof(T).Name} now");
}
