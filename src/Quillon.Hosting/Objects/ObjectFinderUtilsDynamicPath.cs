namespace Quillon.Hosting.Objects;

public enum ObjectFinderSearchType
{
    All,
    /// <summary>Objects that are active in the hierarchy. If an object has a canvas, this must be enabled, too.</summary>
    ActiveOnly,
    InactiveOnly,
}

/// <summary>One part of a path.</summary>
/// <param name="Name">The pattern for the object's name; null for a wildcard.</param>
/// <param name="IndexValue">The index of the match to select.</param>
/// <param name="ObjectInstanceID">The instance id of the match to select.</param>
public readonly record struct DynamicPathPart(
    string? Name, bool IsWildcard, string? IndexValue, string? ObjectInstanceID, ObjectFinderSearchType SearchType);

/// <summary>
/// A path to objects, such as "Canvas/.../Shop/Buy.*". Each part is a pattern for names. The first part is matched with all objects, and
/// each further part with the children of the objects found so far, or after "..." with all their descendants. "Row#2" selects the third
/// match, "Row!@57" the one with this instance id. "?" before a name or before the whole path includes inactive objects, "!" finds only
/// those.
/// </summary>
/// <param name="StringPath">The path as it was written.</param>
public sealed record ObjectFinderUtilsDynamicPath(string StringPath, List<DynamicPathPart> Parts)
{
    public static ObjectFinderUtilsDynamicPath CreatePathFromString(string fullpath)
    {
        var usual = TakeSearchType(fullpath, ObjectFinderSearchType.ActiveOnly, out var rest);
        return new(fullpath, [.. rest.Split('/', StringSplitOptions.RemoveEmptyEntries).Select(piece => CreatePart(piece, usual))]);
    }

    /// <summary>
    /// Creates a path of names and "..." only: "#", "!" and "?" have no special meaning. Inactive objects are found, too. An empty name
    /// finds nothing.
    /// </summary>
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
        if (!isMarked) return usual;
        return text[0] == '!' ? ObjectFinderSearchType.InactiveOnly : ObjectFinderSearchType.All;
    }
}
