namespace Kestrine.Rules.Conditions;

/// <summary>Decides on one kind of requirement. It marks the context when that isn't met, and does nothing when it is.</summary>
public interface IRequirementItemHandle
{
    void ProcessRequirementForItem(RequirementContext context, RequirementItem item);
}

public abstract class AbstractRequirementItemHandleT<T> : IRequirementItemHandle where T : RequirementItem
{
    [Inject] protected readonly GameConfig gameConfig = null!;

    public void ProcessRequirementForItem(RequirementContext context, RequirementItem item) => ProcessRequirement(context, (T)item);

    protected abstract void ProcessRequirement(RequirementContext context, T requirement);
}
