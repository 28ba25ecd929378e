namespace Kestrine.Model.Cosmetics;

/// <summary>Equal by content, so that screens can tell whether a gradient changed. A missing list of keys equals any.</summary>
public partial class GradientTO : IEquatable<GradientTO>
{
    /// <summary>The most colour keys, and alpha keys, that the engine's gradients can hold.</summary>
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
