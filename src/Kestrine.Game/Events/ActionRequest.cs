namespace Kestrine.Game.Events;

/// <summary>Actions from the configuration, which run one after another, and the analytics event that is sent before the first.</summary>
public readonly record struct ActionList(IReadOnlyList<BaseActionTemplate> Actions, AnalyticsEventBaseTO? AnalyticEvent = null);

/// <summary>One run of action lists, which the caller can wait for or cancel.</summary>
public sealed class ActionRequest(params IReadOnlyList<ActionList> actionLists)
{
    public IReadOnlyList<ActionList> ActionLists => actionLists;
    public Routine? Output_Coroutine { get; set; }
    /// <summary>Whether one of the actions takes the player to another screen, so that the caller shouldn't continue as usual.</summary>
    public bool Output_ShouldCancelNormalFlow { get; set; }
    /// <summary>Called when all actions are done, but not after a cancellation.</summary>
    public Action? OnComplete { get; set; }
    public bool Cancelled { get; private set; }

    public static ActionRequest FromActions(IReadOnlyList<BaseActionTemplate> actions) => new(new ActionList(actions));

    /// <summary>Cancels the remaining actions. The one that is running is still finished.</summary>
    public void CancelRemainingActions() => Cancelled = true;
}
