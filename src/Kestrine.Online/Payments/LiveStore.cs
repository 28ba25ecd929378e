namespace Kestrine.Online.Payments;

/// <summary>The one store of its kind that may live.</summary>
public sealed class LiveStore
{
    readonly WeakReference<object?> store = new(null);
    readonly string kind;
    readonly bool namesIt;

    /// <param name="namesIt">Whether errors tell which one it is.</param>
    public LiveStore(string kind, bool namesIt = false)
    {
        (this.kind, this.namesIt) = (kind, namesIt);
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
