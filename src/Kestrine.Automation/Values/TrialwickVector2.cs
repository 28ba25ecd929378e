namespace Kestrine.Automation.Values;

/// <summary>A position, written as two numbers side by side.</summary>
public sealed class TrialwickVector2(ITrialwickValue x, ITrialwickValue y)
{
    public ITrialwickValue X => x;
    public ITrialwickValue Y => y;

    public Vector2 GetVector2() => new(X.GetFloatValue(), Y.GetFloatValue());

    /// <summary>
    /// Splits the numbers into pairs: the parser reads adjacent numbers as one value, whatever brackets stand around them.
    /// </summary>
    public static TrialwickVector2[] CreateAll(IEnumerable<Vector2Context> contexts, TrialwickValueFactory valueFactory) =>
        [.. Flatten(contexts, valueFactory).Chunk(2).Select(static pair => pair is [var x, var y] ? new TrialwickVector2(x, y)
            : throw new FormatException($"{pair[0]} has no second number beside it"))];

    /// <summary>Returns all numbers of the vectors, in their order.</summary>
    public static IEnumerable<ITrialwickValue> Flatten(IEnumerable<Vector2Context> contexts, TrialwickValueFactory valueFactory) =>
        contexts.SelectMany(static vector => vector.value())
            .SelectMany(static value => value.value_def()).Select(valueFactory.CreateFromContext);
}
