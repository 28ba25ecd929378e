namespace Kestrine.Model.Cosmetics;

/// <summary>
/// Gradients are compared by their content, so that screens notice changes. Colour keys are compared only if both gradients have a list of
/// them, and so are alpha keys.
/// </summary>
public partial class GradientTO : IEquatable<GradientTO>
{
    /// <summary>The largest number of colour keys, and of alpha keys, that the engine's gradients support.</summary>
    public const int MAX_GRADIENT_KEYS = 8;

    public bool Equals(GradientTO? other)
    {
        if (other is null || Mode != other.Mode) return false;
        if (AlphaKeys is not null && other.AlphaKeys is not null
            && !AlphaKeys.Select(key => (key.Time, key.Alpha)).SequenceEqual(other.AlphaKeys.Select(key => (key.Time, key.Alpha))))
            return false;
        return ColorKeys is null || other.ColorKeys is null
            || ColorKeys.Select(key => (key.Time, key.Color)).SequenceEqual(other.ColorKeys.Select(key => (key.Time, key.Color)));
    }

    public override bool Equals(object? obj) => Equals(obj as GradientTO);

    public override int GetHashCode() =>
        (AlphaKeys ?? []).Aggregate((int)Mode * 397, static (hash, key) => HashCode.Combine(hash, key.Time, key.Alpha));
}
