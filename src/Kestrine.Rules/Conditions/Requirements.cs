namespace Kestrine.Rules.Conditions;

/// <summary>
/// Checks whether conditions are met: first their own items, and then those of the shared condition that they may refer to. A null
/// condition counts as met.
/// </summary>
public sealed class Requirements(DiInjector injector)
{
    const int LongestChain = 100;

    readonly Dictionary<Type, IRequirementItemHandle> templateToHandlerMap = [];
    readonly Stack<RequirementContext> contextsPool = [];
    readonly HashSet<RequirementTemplate> underWay = new(ReferenceEqualityComparer.Instance);

    /// <summary>
    /// Whether an error is logged for a requirement without a handle, which counts as met either way. Set after all handles were
    /// registered.
    /// </summary>
    public bool ErrorOnMissingTypes { get; set; }

    public bool IsRequirementsMet(RequirementTemplate? template) => IsMet(template, null);

    public bool IsRequirementsMetAtTime(RequirementTemplate? template, DateTime time) => IsMet(template, time);

    /// <summary>Why the condition isn't met; null when it is.</summary>
    public string? GetRequirementString(RequirementTemplate? template)
    {
        if (template == null) return null;
        var context = GetContextFor(template);
        context.StringRequested = true;
        ProcessRequirement(context);
        var text =
            !context.ResultFailed ? null
            : string.IsNullOrEmpty(context.ResultString) ? "Not available"
            : context.ResultString;
        ReturnContext(context);
        return text;
    }

    /// <summary>
    /// Finds an item of this type in the condition or in its chain of shared conditions. Items inside other items aren't searched.
    /// </summary>
    public static T? GetRequirementOfType<T>(RequirementTemplate? template) where T : RequirementItem
    {
        for (var depth = 0; template != null && depth < LongestChain; depth++, template = template.sharedRequirement)
            if (template.requirements.OfType<T>().FirstOrDefault() is { } found) return found;
        return null;
    }

    /// <summary>Takes a context from the pool. Return it when its results have been read.</summary>
    public RequirementContext GetContextFor(RequirementTemplate? template)
    {
        var context = contextsPool.Count > 0 ? contextsPool.Pop() : new();
        context.ResetFor(template);
        return context;
    }

    public void ReturnContext(RequirementContext context) => contextsPool.Push(context);

    public void ProcessRequirement(RequirementContext context) => ProcessRequirement(context, context.Requirement);

    /// <summary>
    /// False if the condition is already being evaluated: downloaded conditions may refer back to themselves, and are then skipped.
    /// </summary>
    internal bool Begin(RequirementTemplate template) => underWay.Add(template);

    internal void End(RequirementTemplate template) => underWay.Remove(template);

    public void ProcessRequirementForItem(RequirementContext context, RequirementItem? item)
    {
        if (item != null) GetHandler(item)?.ProcessRequirementForItem(context, item);
    }

    public void Register<T>(IRequirementItemHandle handle) where T : RequirementItem => templateToHandlerMap[typeof(T)] = handle;

    /// <param name="client">The client's injector, for handles that depend on services which the rules don't have.</param>
    public void Register<TItem, THandle>(DiInjector client)
        where TItem : RequirementItem where THandle : AbstractRequirementItemHandleT<TItem> =>
        Register<TItem>(client.CreateInstance<THandle>());

    void ProcessRequirement(RequirementContext context, RequirementTemplate? template)
    {
        if (template == null || !Begin(template)) return;
        try
        {
            foreach (var item in template.requirements)
            {
                ProcessRequirementForItem(context, item);
                if (context.ResultFailed) return;
            }
            ProcessRequirement(context, template.sharedRequirement);
        }
        finally
        {
            End(template);
        }
    }

    IRequirementItemHandle? GetHandler(RequirementItem item)
    {
        var type = item.GetType();
        if (templateToHandlerMap.TryGetValue(type, out var handle)) return handle;
        if (RequirementsTypeMapping.FindHandler(type) is not { } handleType)
        {
            if (ErrorOnMissingTypes && type != typeof(RequirementItem))
                Logger.Error(ErrorCodes.RequirementsItemNotFound, "Requirement item handle not found for", item);
            return null;
        }
        return templateToHandlerMap[type] = (IRequirementItemHandle)injector.CreateInstance(handleType);
    }

    bool IsMet(RequirementTemplate? template, DateTime? time)
    {
        if (template == null) return true;
        var context = GetContextFor(template);
        context.TimeToUse = time;
        ProcessRequirement(context);
        var met = !context.ResultFailed;
        ReturnContext(context);
        return met;
    }
}
