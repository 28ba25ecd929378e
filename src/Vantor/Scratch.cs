namespace Vantor;

/// <summary>A list to collect into, given back when disposed, so that walking the scene makes no garbage.</summary>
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
