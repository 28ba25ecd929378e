using System.Text.RegularExpressions;
using static Quillon.Hosting.Objects.ObjectFinderUtils;

namespace Kestrine.Automation.Values;

/// <summary>The path of an object in the scene, as scripts write it: ".../Words/Score".</summary>
public sealed class TrialwickObjectPath(ITrialwickValue value)
{
    (string Text, ObjectFinderUtilsDynamicPath Parsed)? latest;

    public override string ToString() => value.GetStringValue();

    public ObjectFinderUtilsDynamicPath GetDynamicPath()
    {
        var text = ToString();
        if (latest?.Text != text) latest = (text, ObjectFinderUtilsDynamicPath.CreatePathFromString(text));
        return latest!.Value.Parsed;
    }

    public SceneObject? Find() => FindAll().FirstOrDefault();
    public List<SceneObject> FindAll() => FindAll(GetDynamicPath());
    public IEnumerable<SceneObject> FindActive() => FindAll().Where(static found => found.ActiveInHierarchy);

    static List<SceneObject> FindAll(ObjectFinderUtilsDynamicPath path)
    {
        List<SceneObject> found = [];
        GetComponents(path, [], found);
        return found;
    }

    /// <summary>Returns the first component of this type that is directly on an object with this path.</summary>
    public T? GetComponent<T>(bool activeOnly = false) where T : Component =>
        FindAll().Where(found => !activeOnly || found.ActiveInHierarchy)
            .Select(static found => found.Get<T>()).FirstOrDefault(static found => found);

    /// <summary>Returns the nearest component of this type, on the object or above it. Null if there is none.</summary>
    public T? GetNearest<T>() where T : Component => Find() is { } found && found ? found.GetInParents<T>() : null;

    /// <summary>
    /// Searches the object and its parents for components of two types. Returns the nearer component, and null for the other type. If both
    /// are on the same object, returns the first type's.
    /// </summary>
    public (TFirst? First, TSecond? Second) GetNearest<TFirst, TSecond>() where TFirst : Component where TSecond : Component
    {
        var first = GetNearest<TFirst>();
        var second = GetNearest<TSecond>();
        if (!first || !second) return (first, second);
        for (var above = second!.Object.Parent; above; above = above.Parent)
            if (above == first!.Object) return (null, second);
        return (first, null);
    }

    /// <summary>Explains to the script's author why the path finds no object, or none with a component of these types.</summary>
    public string Diagnose(params Type[] types)
    {
        var path = GetDynamicPath();
        var header = $"\nDebug Info\nNo valid object found for path: {this}\n";
        for (var i = 0; i < path.Parts.Count; i++)
        {
            if (path.Parts[i].IndexValue is not { } index) continue;
            var withoutIndex = path.Parts[i] with { IndexValue = null };
            var others = FindTargets(path with { Parts = [.. path.Parts[..i], withoutIndex, .. path.Parts[(i + 1)..]] }, types);
            if (others.Count == 0) continue;
            return $"{header}The path contained an index at part {i}: {path.Parts[i].Name}#{index}\n"
                + "If we remove the index and test this path we find valid objects that pass the test\n"
                + string.Concat(others.Select(static (other, k) => $"\t[{k}] Passes: {GameObjectUtils.GetHierarchicalPath(other)}\n"));
        }
        for (var length = path.Parts.Count - 1; length > 0; length--)
        {
            if (types.Length > 0 && FindTargets(Cut(length), types).Count > 0)
                return $"{header}Path is valid at this point: {Write(length)}";
        }
        if (FindAll(path).Count > 0)
            return $"{header}Path is invalid for the type we're looking for "
                + $"[{string.Join(',', types.Select(static type => type.FullName))}], however it does point to a valid object";
        for (var length = path.Parts.Count - 1; length > 0; length--)
        {
            if (!path.Parts[length - 1].IsWildcard && FindAll(Cut(length)).Count > 0)
                return $"{header}Path is last valid at this point: {Write(length)}";
        }
        return header + "No part of the path returns a valid game object";

        ObjectFinderUtilsDynamicPath Cut(int length) => path with { Parts = path.Parts[..length] };
        string Write(int length) => string.Join('/', path.Parts[..length].Select(static part =>
            part.IsWildcard ? "..."
            : part.IndexValue is { } index ? $"{part.Name}#{index}" : part.Name));
    }

    static List<SceneObject> FindTargets(ObjectFinderUtilsDynamicPath path, Type[] types) =>
        types.Length == 0 ? FindAll(path) : FindAll(path).FindAll(found => types.Any(type => found.Get(type)));

    /// <summary>Returns a path that finds the object again.</summary>
    public static string Describe(SceneObject target)
    {
        var path = Regex.Replace(GameObjectUtils.GetHierarchicalPath(target), @"[.+*\[\]()]", @"\$0").Replace(@"\(Clone\)", ".*");
        var index = FindAll(ObjectFinderUtilsDynamicPath.CreatePathFromString(path)).IndexOf(target);
        return index > 0 ? $"{path}#{index}" : path;
    }
}
