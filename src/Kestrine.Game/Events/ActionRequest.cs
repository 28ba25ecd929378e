namespace Kestrine.Game.Events;

/// <summary>What the configuration wants done, one after another, and what is told of it when it begins.</summary>
public readonly record struct ActionList(IReadOnlyList<BaseActionTemplate> Actions, AnalyticsEventBaseTO? AnalyticEvent = null);

/// <summary>One run of such lists. Whoever asked for it can wait for it, or call it off.</summary>
public sealed class ActionRequest(params IReadOnlyList<ActionList> actionLists)
{
    public IReadOnlyList<ActionList> ActionLists => actionLists;
    public Routine? Output_Coroutine { get; set; }
    /// <summary>One of the actions takes the player elsewhere.</summary>
    public bool Output_ShouldCancelNormalFlow { get; set; }
    /// <summary>Called when all is done, and not when it was called off.</summary>
    public Action? OnComplete { get; set; }
    public bool Cancelled { get; private set; }

    public static ActionRequest FromActions(IReadOnlyList<BaseActionTemplate> actions) => new(new ActionList(actions));

    /// <summary>What runs is still finished.</summary>
    public void CancelRemainingActions() => Cancelled = true;
}
