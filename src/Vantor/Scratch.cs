namespace Vantor;

/// <summary>A temporary list that is returned to a pool when disposed, so that searching the scene allocates nothing.</summary>
readonly struct Scratch<T> : IDisposable
{
    static readonly Stack<List<T>> Spare = new();

    internal List<T> Items { get; }
    Scratch(List<T> items) => Items = items;

    internal static Scratch<T> Take() => new(Spare.TryPop(out var list) ? list : []);

    public void Dispose()
    {
        Items.Clear();
        Spare.Push(Items);
    }
}
