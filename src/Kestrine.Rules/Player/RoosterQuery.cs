namespace Kestrine.Rules.Player;

/// <summary>Names one marker, or all that begin alike.</summary>
public readonly record struct RoosterQuery(string? Query, bool OpenEnded)
{
    public bool IsEmpty => string.IsNullOrEmpty(Query);

    public bool Matches(string? storedString) =>
        OpenEnded ? storedString?.StartsWith(Query ?? "", StringComparison.Ordinal) == true : storedString == Query;
}
