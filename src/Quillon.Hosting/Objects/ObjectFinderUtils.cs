using System.Globalization;
using Vantor.UI;
using static Quillon.Hosting.Objects.ObjectFinderSearchType;

namespace Quillon.Hosting.Objects;

/// <summary>
/// Finds loaded components by type, name or path, for bots, scripts and tools. Each call searches all objects again. If an object has
/// several components of a type, only the first is returned.
/// </summary>
public static class ObjectFinderUtils
{
    // Searches of all loaded objects

    public static List<Component> FindObjects(IReadOnlyList<Type> componentTypes, ObjectFinderSearchType searchType = All) =>
        ComponentsOf(Everything(searchType), componentTypes);

    public static List<Component> GetComponents(IReadOnlyList<Type> componentTypes, ObjectFinderSearchType searchType = All) =>
        FindObjects(componentTypes, searchType);

    public static List<T> FindObjects<T>(ObjectFinderSearchType searchType = All) where T : class =>
        ComponentsOf<T>(Everything(searchType));

    public static T? GetComponent<T>(ObjectFinderSearchType searchType = All) where T : class =>
        Everything(searchType).Select(static found => found.Get<T>()).FirstOrDefault(static found => found != null);

    public static List<T> GetComponents<T>(string name, ObjectFinderSearchType searchType = All) where T : class =>
        ComponentsOf<T>(Everything(searchType, name));

    public static T? GetComponent<T>(string name, ObjectFinderSearchType searchType = All) where T : class =>
        GetComponents<T>(name, searchType).FirstOrDefault();

    public static Component? GetComponent(string name, IReadOnlyList<Type> componentTypes) =>
        ComponentsOf(Everything(All, name), componentTypes).FirstOrDefault();

    // Searches below a scene or an object

    public static List<Component> FindObjectsInScene(
        Scene scene, IReadOnlyList<Type> componentTypes, ObjectFinderSearchType searchType = All) =>
        FindObjectsInChildren(scene.Roots, componentTypes, searchType);

    public static List<Component> FindObjectsInChildren(
        SceneObject rootObject, IReadOnlyList<Type> componentTypes, ObjectFinderSearchType searchType = All) =>
        ComponentsOf(Subtree(rootObject, searchType), componentTypes);

    public static List<Component> FindObjectsInChildren(
        IEnumerable<SceneObject> rootObjects, IReadOnlyList<Type> componentTypes, ObjectFinderSearchType searchType = All) =>
        ComponentsOf(rootObjects.Where(root => ObjectMatchesSearchType(root, searchType)).SelectMany(root => Subtree(root, searchType)),
            componentTypes);

    public static List<T> FindObjectsInChildren<T>(SceneObject rootObject, ObjectFinderSearchType searchType = All) where T : class =>
        ComponentsOf<T>(Subtree(rootObject, searchType));

    public static List<T> FindObjectsInChildren<T>(
        SceneObject rootObject, string name, ObjectFinderSearchType searchType = All) where T : class =>
        ComponentsOf<T>(Subtree(rootObject, searchType, name ?? ""));

    /// <summary>
    /// Finds components below every object that has a component of the parent's type. Searches the loaded scenes, but not persistent
    /// objects.
    /// </summary>
    public static List<Component> FindObjectsWithParent(
        IReadOnlyList<Type> componentTypes, Type parentType, ObjectFinderSearchType searchType = All) =>
        ComponentsOf(
            Scenes.All.SelectMany(static scene => scene.Roots).SelectMany(static root => Subtree(root, All))
                .Where(parent => parent.Get(parentType)).SelectMany(parent => Subtree(parent, searchType)),
            componentTypes);

    public static List<T> FindObjectsWithParent<T, TParent>(ObjectFinderSearchType searchType = All) =>
        [.. FindObjectsWithParent([typeof(T)], typeof(TParent), searchType).Cast<T>()];

    public static List<T> GetComponentsWithParentOfType<T, TParent>() => FindObjectsWithParent<T, TParent>();

    public static T? GetComponentWithParentOfType<T, TParent>() where T : class => FindObjectsWithParent<T, TParent>().FirstOrDefault();

    /// <summary>Returns the root objects that stay when their scenes are unloaded.</summary>
    public static List<SceneObject> GetDontDestroyOnLoadObjects(ObjectFinderSearchType searchType = All) =>
        [.. Scenes.Permanent.Roots.Where(root => ObjectMatchesSearchType(root, searchType))];

    public static List<SceneObject> GetObjectsFromFirstGenerationChildren(
        IEnumerable<SceneObject> objects, string? name, ObjectFinderSearchType searchType = All) =>
        [.. objects.SelectMany(static found => found.Children)
            .Where(child => RegexHelper.RegexExactMatch(name, child.Name) && ObjectMatchesSearchType(child, searchType))];

    /// <summary>Appends the object's components of these types, unless they are in the list already.</summary>
    public static List<Component> GetComponentsFromObject(
        SceneObject gameObj, IReadOnlyList<Type> types, List<Component>? components = null)
    {
        components ??= [];
        foreach (var type in types)
            if (gameObj.Get(type) is { } found && !components.Contains(found)) components.Add(found);
        return components;
    }

    public static bool ObjectMatchesSearchType(SceneObject obj, ObjectFinderSearchType searchType) => searchType switch
    {
        All => true,
        ActiveOnly => obj.ActiveInHierarchy && obj.Get<Canvas>() is null or { Enabled: true },
        InactiveOnly => !obj.ActiveInHierarchy,
        _ => false,
    };

    // Searches by a path

    public static Component? GetComponent(ObjectFinderUtilsDynamicPath dynamicPath, IReadOnlyList<Type> componentTypes) =>
        GetComponents(dynamicPath, componentTypes).FirstOrDefault();

    public static T? GetComponent<T>(
        ObjectFinderUtilsDynamicPath dynamicPath, List<SceneObject>? searchObjects = null, int pathIndex = 0) where T : class =>
        GetComponents<T>(dynamicPath, searchObjects, pathIndex).FirstOrDefault();

    public static List<T> GetComponents<T>(
        ObjectFinderUtilsDynamicPath dynamicPath, List<SceneObject>? searchObjects = null, int pathIndex = 0) where T : class =>
        [.. GetComponents(dynamicPath, [typeof(T)], searchObjects, pathIndex).Cast<T>()];

    public static List<T> GetComponents<T, T2>(ObjectFinderUtilsDynamicPath dynamicPath) where T2 : T =>
        [.. GetComponents(dynamicPath, [typeof(T), typeof(T2)]).Cast<T>()];

    public static List<T> GetComponents<T, T2, T3>(ObjectFinderUtilsDynamicPath dynamicPath) where T2 : T where T3 : T =>
        [.. GetComponents(dynamicPath, [typeof(T), typeof(T2), typeof(T3)]).Cast<T>()];

    public static List<T> GetComponents<T, T2, T3, T4>(ObjectFinderUtilsDynamicPath dynamicPath) where T2 : T where T3 : T where T4 : T =>
        [.. GetComponents(dynamicPath, [typeof(T), typeof(T2), typeof(T3), typeof(T4)]).Cast<T>()];

    /// <param name="searchObjects">
    /// The objects below which the search begins; null or empty to search everywhere. Afterwards, it contains the objects at the end of the
    /// path.
    /// </param>
    public static List<Component> GetComponents(ObjectFinderUtilsDynamicPath dynamicPath, IReadOnlyList<Type> componentTypes,
        List<SceneObject>? searchObjects = null, int pathIndex = 0)
    {
        var parts = dynamicPath.Parts;
        var found = searchObjects ?? [];
        if (pathIndex >= parts.Count) return [];
        for (var i = pathIndex; i < parts.Count; i++)
        {
            var part = parts[i];
            var isEverywhere = found.Count == 0;
            List<SceneObject> next;
            if (!part.IsWildcard)
            {
                next = Choose(part, isEverywhere ? [.. Everything(part.SearchType, part.Name)]
                    : GetObjectsFromFirstGenerationChildren(found, part.Name, part.SearchType));
            }
            else
            {
                if (i == parts.Count - 1)
                {
                    next = [.. Below(null)];
                    found.Clear();
                    found.AddRange(next);
                    return ComponentsOf(found, componentTypes);
                }
                // A wildcard is handled together with the name that follows it.
                var name = parts[++i];
                if (name.IsWildcard) EngineLog.Error("Invalid path contains 2 wildcards in a row: " + dynamicPath.StringPath);
                next = Choose(name, [.. Below(name.Name ?? "")]);

                // Distinct, since an object found so far may lie below another.
                IEnumerable<SceneObject> Below(string? name) => isEverywhere ? Everything(part.SearchType, name)
                    : found.SelectMany(above => Subtree(above, part.SearchType, name)).Distinct();
            }
            found.Clear();
            found.AddRange(next);
            if (found.Count == 0) return [];
        }
        List<Component> components = [];
        foreach (var last in found) GetComponentsFromObject(last, componentTypes, components);
        return components;
    }

    /// <summary>
    /// Selects the candidate with the part's index or instance id. Without either, returns all candidates. If none matches, the result is
    /// empty, so that a bot doesn't press a wrong button.
    /// </summary>
    static List<SceneObject> Choose(DynamicPathPart part, List<SceneObject> candidates)
    {
        var index = part.IndexValue is { } number ? int.Parse(number, CultureInfo.InvariantCulture) : -1;
        if (index >= 0) return index < candidates.Count ? [candidates[index]] : [];
        var id = part.ObjectInstanceID is { } identity ? int.Parse(identity, CultureInfo.InvariantCulture) : 0;
        return id == 0 ? candidates : candidates.FindAll(candidate => candidate.InstanceId == id);
    }

    // Searches that the methods above have in common

    /// <param name="pattern">The pattern for the objects' names; null for all objects.</param>
    static IEnumerable<SceneObject> Everything(ObjectFinderSearchType searchType, string? pattern = null) =>
        Scenes.WithPermanent.SelectMany(static scene => scene.Roots).Where(root => ObjectMatchesSearchType(root, searchType))
            .SelectMany(root => Subtree(root, searchType, pattern));

    /// <summary>Returns the object itself and all its descendants, depth first.</summary>
    static IEnumerable<SceneObject> Subtree(SceneObject root, ObjectFinderSearchType searchType, string? pattern = null)
    {
        Stack<SceneObject> waiting = new([root]);
        while (waiting.TryPop(out var next))
        {
            // Objects below an inactive one aren't active either.
            if (searchType == ActiveOnly && !next.ActiveInHierarchy) continue;
            for (var i = next.Children.Count - 1; i >= 0; i--) waiting.Push(next.Children[i]);
            var fitsName = pattern == null || RegexHelper.RegexExactMatch(pattern, next.Name);
            if (fitsName && ObjectMatchesSearchType(next, searchType)) yield return next;
        }
    }

    static List<Component> ComponentsOf(IEnumerable<SceneObject> objects, IReadOnlyList<Type> types) =>
        [.. objects.SelectMany(found => types.Select(found.Get)).OfType<Component>()];

    static List<T> ComponentsOf<T>(IEnumerable<SceneObject> objects) where T : class =>
        [.. objects.Select(static found => found.Get<T>()).OfType<T>()];
}
