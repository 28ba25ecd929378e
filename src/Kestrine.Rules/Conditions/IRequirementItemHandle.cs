namespace Kestrine.Rules.Conditions;

/// <summary>Decides on one kind of requirement. It marks the context when that isn't met, and does nothing when it is.</summary>
public interface IRequirementItemHandle
{
    void ProcessRequirementForItem(RequirementContext context, RequirementItem item);
}

/// <summary>
/// To have a kind of requirement decided, write its class; nothing else has to know of it. It is found by its name, the kind's with "Handle":
/// <code>sealed class RequirePlatformHandle(IDeviceFilterInfoProvider device) : AbstractRequirementItemHandleT&lt;RequirePlatform&gt;</code>
/// </summary>
public abstract class AbstractRequirementItemHandleT<T> : IRequirementItemHandle where T : RequirementItem
{
    [Inject] protected readonly GameConfig gameConfig = null!;

    public void ProcessRequirementForItem(RequirementContext context, RequirementItem item) => ProcessRequirement(context, (T)item);

    protected abstract void ProcessRequirement(RequirementContext context, T requirement);
}
