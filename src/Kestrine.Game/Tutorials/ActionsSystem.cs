using System.Collections;

namespace Kestrine.Game.Tutorials;

/// <summary>Runs one type of action. Features bind their runners as a collection.</summary>
public interface IActionRunner
{
    Type ActionType { get; }
    /// <summary>Called once for each of the request's actions of this type, before the first action runs.</summary>
    void PrepareFor(ActionRequest request);
    /// <summary>Runs the action. Returns the steps to wait for, or null.</summary>
    IEnumerator? Run(BaseActionTemplate action, ActionRequest request);
}

/// <summary>One instance serves all requests, so the state of a run must be kept in its routine.</summary>
public abstract class BaseActionRunner<T> : IActionRunner where T : BaseActionTemplate
{
    public Type ActionType => typeof(T);
    public IEnumerator? Run(BaseActionTemplate action, ActionRequest request) => RunAction((T)action, request);
    public virtual void PrepareFor(ActionRequest request) { }
    protected abstract IEnumerator? RunAction(T action, ActionRequest request);
}

/// <summary>Runs the lists of actions that are defined in the configuration.</summary>
public sealed class ActionsSystem
{
    [Inject] readonly DiContainer container = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly KestrineAppAnalytics analytics = null!;

    /// <summary>
    /// Created on first use, since runners may depend on this class. Of two runners for the same type of action, the later one is used.
    /// </summary>
    Dictionary<Type, IActionRunner> Runners =>
        field ??= (container.Resolve<IActionRunner[]>() ?? []).GroupBy(static runner => runner.ActionType)
            .ToDictionary(static known => known.Key, static known => known.Last());

    /// <summary>Registers a runner that no feature has bound. It replaces the last runner for the same type of action.</summary>
    public void Register<TAction, TRunner>() where TAction : BaseActionTemplate where TRunner : BaseActionRunner<TAction>, new()
    {
        TRunner runner = new();
        Runners[typeof(TAction)] = runner;
        container.Inject(runner);
    }

    public T? FindRunner<T>() where T : class, IActionRunner => Runners.Values.OfType<T>().FirstOrDefault();

    /// <summary>Runs a request's actions. Actions that needn't wait for anything are done when this method returns.</summary>
    public Routine? Run(ActionRequest request) => request.Output_Coroutine = coroutineRunner.StartCoroutine(RunTask(request));

    IEnumerator RunTask(ActionRequest request)
    {
        foreach (var action in request.ActionLists.SelectMany(static list => list.Actions)) GetRunner(action)?.PrepareFor(request);
        foreach (var list in request.ActionLists)
        {
            SendAnalyticsEvent(list.AnalyticEvent);
            foreach (var action in list.Actions)
            {
                if (GetRunner(action) is not { } runner) continue;
                if (runner.Run(action, request) is { } running) yield return running;
                if (request.Cancelled) yield break;
            }
        }
        request.OnComplete?.Invoke();
    }

    public void SendAnalyticsEvent(AnalyticsEventBaseTO? report)
    {
        if (report != null) analytics.TrackEvent(report);
    }

    /// <summary>Returns the runner for an action. Null, with an error in the log, if there is none.</summary>
    public IActionRunner? GetRunner(BaseActionTemplate action)
    {
        if (Runners.TryGetValue(action.GetType(), out var runner)) return runner;
        Logger.Error(ErrorCodes.FtueActionRunnerNotFound, "Action runner not found for ", action);
        return null;
    }
}
