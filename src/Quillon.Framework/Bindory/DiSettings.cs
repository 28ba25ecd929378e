namespace Quillon.Framework.Bindory;

/// <summary>Called before each injection; true leaves the target alone.</summary>
public delegate bool DiContainerPreInjectHook(DiContainer container, object target);

/// <summary>Shared by a whole tree of containers.</summary>
public sealed class DiSettings
{
    readonly List<DiContainerPreInjectHook> preInjectHooks = [];

    public static DiSettings Default { get; } = new();

    /// <summary>When false, what can't be resolved stays null.</summary>
    public bool ThrowOnResolveFailure = true;

    public void AddPreInjectHook(DiContainerPreInjectHook hook) => preInjectHooks.Add(hook);

    public bool OnPreInject(DiContainer container, object target)
    {
        foreach (var hook in preInjectHooks)
            if (hook(container, target)) return true;
        return false;
    }
}
