using System.Text.RegularExpressions;
using static Quillon.Hosting.Objects.ObjectFinderUtils;

namespace Kestrine.Automation.Values;

/// <summary>Where something is on the screen, as scripts write it: ".../Words/Score".</summary>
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

    /// <summary>The first that an object of that path has itself.</summary>
    public T? GetComponent<T>(bool activeOnly = false) where T : Component =>
        FindAll().Where(found => !activeOnly || found.ActiveInHierarchy).Select(static found => found.Get<T>()).FirstOrDefault(static found => found);

    /// <summary>The nearest one, on the object or above it.</summary>
    public T? GetNearest<T>() where T : Component => Find() is { } found && found ? found.GetInParents<T>() : null;

    /// <summary>Says how far the path leads, for whoever didn't find its end.</summary>
    public string Diagnose()
    {
        var path = GetDynamicPath();
        for (var length = path.Parts.Count - 1; length > 0; length--)
        {
            if (path.Parts[length - 1].IsWildcard || FindAll(path with { Parts = path.Parts[..length] }).Count == 0) continue;
            return "\nPath is last valid at this point: " + string.Join('/', path.Parts[..length].Select(static part =>
                part.IsWildcard ? "..." : part.IndexValue is { } index ? $"{part.Name}#{index}" : part.Name));
        }
        return FindAll().Count > 0 ? "\nThere is something, but not of that kind" : "\nNo part of the path returns a valid game object";
    }

    /// <summary>A path that finds it again.</summary>
    public static string Describe(SceneObject target)
    {
        var path = Regex.Replace(GameObjectUtils.GetHierarchicalPath(target), @"[.+*\[\]()]", @"\$0").Replace(@"\(Clone\)", ".*");
        var index = FindAll(ObjectFinderUtilsDynamicPath.CreatePathFromString("?" + path)).IndexOf(target);
        return index > 0 ? $"{path}#{index}" : path;
    }
}
