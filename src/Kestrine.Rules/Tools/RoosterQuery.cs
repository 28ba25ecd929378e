namespace Kestrine.Rules.Tools;

/// <summary>Identifies a single marker, or, if open-ended, all markers with this prefix.</summary>
public readonly record struct RoosterQuery(string? Query, bool OpenEnded)
{
    public bool IsEmpty => string.IsNullOrEmpty(Query);

    public bool Matches(string? storedString) =>
        OpenEnded ? storedString != null && storedString.StartsWith(Query ?? "", StringComparison.Ordinal) : Query == storedString;
}
