namespace Kestrine.Rules.Conditions;

/// <summary>Checks one kind of requirement. If it isn't met, the handle marks the context as failed.</summary>
public interface IRequirementItemHandle
{
    void ProcessRequirementForItem(RequirementContext context, RequirementItem item);
}

/// <summary>
/// To support a new kind of requirement, add a class to Checks, named like the requirement with "Handle" behind it. It needn't be
/// registered:
/// <code>sealed class RequirePlatformHandle(IDeviceFilterInfoProvider device) : PredicateHandle&lt;RequirePlatform&gt;</code>
/// </summary>
public abstract class AbstractRequirementItemHandleT<T> : IRequirementItemHandle where T : RequirementItem
{
    [Inject] protected readonly GameConfig gameConfig = null!;

    public void ProcessRequirementForItem(RequirementContext context, RequirementItem item) => ProcessRequirement(context, (T)item);

    protected abstract void ProcessRequirement(RequirementContext context, T requirement);

    /// <summary>Whether the item is in the list. An empty list accepts every item.</summary>
    protected static bool IsAmong<TItem>(IReadOnlyCollection<TItem> wanted, TItem? item) =>
        wanted.Count == 0 || item != null && wanted.Contains(item);
}

/// <summary>For requirements that need no message of their own if they aren't met.</summary>
public abstract class PredicateHandle<T> : AbstractRequirementItemHandleT<T> where T : RequirementItem
{
    protected sealed override void ProcessRequirement(RequirementContext context, T requirement)
    {
        if (!IsMet(requirement)) context.MarkFailed(requirement);
    }

    protected abstract bool IsMet(T item);
}
