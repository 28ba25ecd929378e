namespace Kestrine.Online.Payments;

/// <summary>Makes sure that there is only one store of a kind at a time.</summary>
public sealed class SingleStoreGuard
{
    readonly WeakReference<object?> store = new(null);
    readonly string kind;
    readonly bool namesIt;

    /// <param name="namesIt">Whether the error message identifies the existing store.</param>
    public SingleStoreGuard(string kind, bool namesIt = false)
    {
        this.kind = kind;
        this.namesIt = namesIt;
        Engine.Resetting += Clear;
    }

    public void Set(object platform)
    {
        if (store.TryGetTarget(out var other))
            throw new InvalidOperationException($"Cannot create two {kind} at once{(namesIt ? $" hash={other.GetHashCode()}" : "")}");
        store.SetTarget(platform);
    }

    public void Clear() => store.SetTarget(null);
}
