namespace Kestrine.Rules.Tools;

/// <summary>Names one marker, or with an open end every marker that begins so.</summary>
public readonly record struct RoosterQuery(string? Query, bool OpenEnded)
{
    public bool IsEmpty => string.IsNullOrEmpty(Query);

    public bool Matches(string? storedString) =>
        OpenEnded ? storedString != null && storedString.StartsWith(Query ?? "", StringComparison.Ordinal) : Query == storedString;
}
