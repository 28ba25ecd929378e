namespace Quillon.Framework.Bindory;

/// <summary>Called before each injection. If it returns true, the target isn't injected.</summary>
public delegate bool DiContainerPreInjectHook(DiContainer container, object target);

/// <summary>Settings that a container shares with its parents and children.</summary>
public sealed class DiSettings
{
    readonly List<DiContainerPreInjectHook> preInjectHooks = [];

    public static DiSettings Default { get; } = new();

    /// <summary>Whether an exception is thrown if something can't be resolved. Otherwise, the result is null.</summary>
    public bool ThrowOnResolveFailure = true;

    public void AddPreInjectHook(DiContainerPreInjectHook hook) => preInjectHooks.Add(hook);

    public bool OnPreInject(DiContainer container, object target)
    {
        foreach (var hook in preInjectHooks)
            if (hook(container, target)) return true;
        return false;
    }
}
