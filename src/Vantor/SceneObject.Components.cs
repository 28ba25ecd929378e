using System.Diagnostics.CodeAnalysis;
using Vantor.UI;

namespace Vantor;

// This part contains the components, and methods to find them. T can be a class or an interface.
public sealed partial class SceneObject
{
    UIRect? rect;

    /// <summary>Adds a component. <paramref name="prepare"/> runs before the component's OnCreated.</summary>
    public T Add<T>(Action<T>? prepare = null) where T : Component, new() => AddNew(ExistingRect<T>() ?? new T(), prepare);

    public Component Add(Type type, Action<Component>? prepare = null) =>
        AddNew(type == typeof(UIRect) && rect is not null ? rect : (Component)Activator.CreateInstance(type, nonPublic: true)!, prepare);

    // An object has only one UIRect. Some components add it by themselves, so adding it again returns the existing one.
    T? ExistingRect<T>() where T : class => typeof(T) == typeof(UIRect) ? rect as T : null;

    T AddNew<T>(T c, Action<T>? prepare) where T : Component
    {
        if (IsDestroyed) throw new InvalidOperationException($"A {typeof(T).Name} was added to an object that is gone.");
        if (!components.Contains(c))
        {
            components.Add(c);
            if (c is UIRect rect) this.rect = rect;
            if (c is IPlacement placement) Placement = placement;
            c.Attach(this);
        }
        prepare?.Invoke(c);
        c.TellCreated();
        c.TellEnabled();
        return c;
    }

    /// <summary>
    /// Calls the created and started callbacks of all components on this object and its descendants again, for objects that are reused.
    /// </summary>
    public void RestartComponents()
    {
        var all = GetAllInChildren<Component>();
        foreach (var c in all) c.TellCreatedAgain();
        foreach (var c in all) c.TellStartedAgain();
    }

    internal void Remove(Component c)
    {
        if (c.IsDestroyed) return;
        c.TellDisabled();
        c.TellDestroyed();
        components.Remove(c);
        if (ReferenceEquals(c, rect)) rect = null;
        if (ReferenceEquals(c, Placement)) Placement = null;
        c.MarkDestroyed();
    }

    public IReadOnlyList<Component> Components => components;

    /// <summary>The object's rectangle. Null if the object isn't part of the UI.</summary>
    public UIRect? Rect => rect;

    public T? Get<T>() where T : class
    {
        foreach (var c in components)
        {
            if (c is T found) return found;
        }
        return null;
    }

    public Component? Get(Type type)
    {
        foreach (var c in components)
        {
            if (type.IsInstanceOfType(c)) return c;
        }
        return null;
    }

    public bool TryGet<T>([NotNullWhen(true)] out T? found) where T : class => (found = Get<T>()) is not null;

    public T[] GetAll<T>() where T : class => [.. components.OfType<T>()];

    /// <summary>Returns the first component of this type on this object or a descendant, depth first.</summary>
    public T? GetInChildren<T>(bool includeInactive = false) where T : class =>
        includeInactive || IsSearched ? FindBelow<T>(includeInactive) : null;

    public T[] GetAllInChildren<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        GetAllInChildren(found, includeInactive);
        return [.. found];
    }

    public void GetAllInChildren<T>(List<T> into, bool includeInactive = false) where T : class
    {
        if (includeInactive || IsSearched) CollectBelow(into, includeInactive);
    }

    /// <summary>Returns the component of this type on this object, or on its nearest ancestor that has one.</summary>
    public T? GetInParents<T>(bool includeInactive = false) where T : class
    {
        for (var o = this; o is not null; o = o.parent)
        {
            if ((includeInactive || o.IsSearched) && o.Get<T>() is { } found) return found;
        }
        return null;
    }

    // Whether searches find this object. In a tree without a scene, nothing is active in the hierarchy, so only the object's own flag
    // counts.
    bool IsSearched => ActiveInHierarchy || active && Scene is null;

    T? FindBelow<T>(bool includeInactive) where T : class
    {
        if (Get<T>() is { } own) return own;
        foreach (var child in children)
        {
            if ((includeInactive || child.active) && child.FindBelow<T>(includeInactive) is { } found) return found;
        }
        return null;
    }

    void CollectBelow<T>(List<T> into, bool includeInactive) where T : class
    {
        foreach (var c in components)
        {
            if (c is T found) into.Add(found);
        }
        foreach (var child in children)
        {
            if (includeInactive || child.active) child.CollectBelow(into, includeInactive);
        }
    }

    /// <summary>Returns an active object by its name, or by a path from the roots, such as "/Root/Child".</summary>
    public static SceneObject? FindInScenes(string path)
    {
        var fromRoots = path.StartsWith('/');
        var name = path.TrimStart('/');
        foreach (var scene in Scenes.WithPermanent)
        {
            foreach (var root in scene.RootList)
            {
                if ((fromRoots ? root.FindFromHere(name) : root.FindNamed(name)) is { ActiveInHierarchy: true } found) return found;
            }
        }
        return null;
    }

    SceneObject? FindFromHere(string path)
    {
        if (path == Name) return this;
        return path.Length > Name.Length && path.StartsWith(Name) && path[Name.Length] == '/' ? Find(path[(Name.Length + 1)..]) : null;
    }

    SceneObject? FindNamed(string name)
    {
        if (!ActiveInHierarchy) return null;
        if (Name == name) return this;
        if (name.Contains('/') && Find(name) is { ActiveInHierarchy: true } below) return below;
        foreach (var child in children)
        {
            if (child.FindNamed(name) is { } found) return found;
        }
        return null;
    }

    /// <summary>Returns all existing components of a class or interface, in all loaded scenes.</summary>
    public static T[] FindAll<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        foreach (var scene in Scenes.WithPermanent)
        {
            foreach (var root in scene.RootList) root.GetAllInChildren(found, includeInactive);
        }
        return [.. found];
    }
}
