namespace Quillon.Hosting.Objects;

public enum ObjectFinderSearchType
{
    All,
    /// <summary>Active in the hierarchy; and if the object is a canvas itself, that is switched on.</summary>
    ActiveOnly,
    InactiveOnly,
}

/// <summary>A step of a path.</summary>
/// <param name="Name">A pattern; null for a wildcard.</param>
/// <param name="IndexValue">Which of the objects found here to keep.</param>
/// <param name="ObjectInstanceID">The one object to keep.</param>
public readonly record struct DynamicPathPart(
    string? Name, bool IsWildcard, string? IndexValue, string? ObjectInstanceID, ObjectFinderSearchType SearchType);

/// <summary>
/// Names objects like "Canvas/.../Shop/Buy.*": patterns, each a child of the one before, or any depth below it after "...".
/// "Row#2" is the third of its kind, "Row!@57" a certain one. In front of a name or of all, "?" also finds what is inactive, "!" only that.
/// </summary>
/// <param name="StringPath">As it was written.</param>
public sealed record ObjectFinderUtilsDynamicPath(string StringPath, List<DynamicPathPart> Parts)
{
    public static ObjectFinderUtilsDynamicPath CreatePathFromString(string fullpath)
    {
        var usual = TakeSearchType(fullpath, ObjectFinderSearchType.ActiveOnly, out var rest);
        return new(fullpath, [.. rest.Split('/', StringSplitOptions.RemoveEmptyEntries).Select(piece => CreatePart(piece, usual))]);
    }

    /// <summary>For tools that know names and "..." only: no character has another meaning, all is found, and nothing has an empty name.</summary>
    public static ObjectFinderUtilsDynamicPath CreatePlainPath(string path) => new(path, [.. path.Split('/').Select(static piece =>
        new DynamicPathPart(piece == "..." ? null : piece, piece == "...", null, null, ObjectFinderSearchType.All))]);

    static DynamicPathPart CreatePart(string piece, ObjectFinderSearchType usual)
    {
        var type = TakeSearchType(piece, usual, out var name);
        if (name == "...") return new(null, true, null, null, type);
        if (name.LastIndexOf('#') is >= 0 and var hash) return new(name[..hash], false, name[(hash + 1)..], null, type);
        if (name.LastIndexOf("!@", StringComparison.Ordinal) is >= 0 and var at)
            return new(name[..at], false, null, name[(at + 2)..], type);
        return new(name, false, null, null, type);
    }

    static ObjectFinderSearchType TakeSearchType(string text, ObjectFinderSearchType usual, out string rest)
    {
        var isMarked = text.StartsWith('!') || text.StartsWith('?');
        rest = isMarked ? text[1..] : text;
        return !isMarked ? usual : text[0] == '!' ? ObjectFinderSearchType.InactiveOnly : ObjectFinderSearchType.All;
    }
}
