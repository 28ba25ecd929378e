using System.Diagnostics.CodeAnalysis;
using Vantor.UI;

namespace Vantor;

/// <summary>
/// A named object in the scene's tree, which has a position, and can have components. Coordinates are left-handed: y is upwards, and z
/// forward.
/// </summary>
public sealed partial class SceneObject : EngineObject
{
    readonly List<SceneObject> children = [];
    readonly List<Component> components = [];
    SceneObject? parent;
    /// <summary>
    /// Only set on root objects. Without a scene, everything in a tree is inactive: this applies to templates, and to copies that are being
    /// prepared.
    /// </summary>
    Scene? scene;
    bool active, dying;
    int layer;

    public SceneObject(string name = "", SceneObject? parent = null, bool active = true) : this(name, active)
    {
        if (parent) Insert(parent, null);
        else Insert(null, Scenes.Active);
        Refresh();
    }

    SceneObject(string name, bool active)
    {
        Name = name;
        this.active = active;
    }

    /// <summary>Creates an object that belongs to no scene, so that its components get no callbacks.</summary>
    internal static SceneObject Dormant(string name, bool active = true) => new(name, active);

    /// <summary>Raised once when the object is destroyed, even if it was never active.</summary>
    public event Action<SceneObject>? Destroyed;

    // Tree

    public SceneObject? Parent { get => parent; set => SetParent(value); }

    public void SetParent(SceneObject? parent, bool keepWorldPlacement = true)
    {
        // Objects can't leave a tree that is being destroyed: they would continue to exist, although their components were notified of
        // their destruction.
        if (IsDestroyed || dying || ReferenceEquals(parent, this.parent) && (this.parent is not null || scene is not null)) return;
        if (parent && parent.IsChildOf(this)) throw new InvalidOperationException($"\"{Path}\" can't go below itself.");

        var (position, rotation, scale) = keepWorldPlacement ? (Position, Rotation, WorldScale) : default;
        var ownScene = Root.scene ?? Scenes.Active;

        Remove();
        if (parent) Insert(parent, null);
        else Insert(null, ownScene);
        TellParentChanged();

        if (keepWorldPlacement)
        {
            var above = parent ? parent.WorldScale : Vector3.One;
            LocalScale = new(scale.X / NotZero(above.X), scale.Y / NotZero(above.Y), scale.Z / NotZero(above.Z));
            Rotation = rotation;
            Position = position;
        }

        MarkMoved();
        Refresh();
    }

    public IReadOnlyList<SceneObject> Children => children;

    /// <summary>Reserves memory for children that will be added when nothing may be allocated.</summary>
    public void ReserveChildren(int count) => children.EnsureCapacity(count);

    /// <summary>The object's index among its siblings. In the UI, it is also the drawing order.</summary>
    public int SiblingIndex
    {
        get => Siblings?.IndexOf(this) ?? 0;
        set
        {
            if (Siblings is not { } siblings) return;
            var index = Math.Clamp(value, 0, siblings.Count - 1);
            if (index == siblings.IndexOf(this)) return;
            siblings.Remove(this);
            siblings.Insert(index, this);
            parent?.TellChildrenChanged();
        }
    }

    List<SceneObject>? Siblings => parent?.children ?? scene?.RootList;

    public SceneObject Root
    {
        get
        {
            var o = this;
            while (o.parent is not null) o = o.parent;
            return o;
        }
    }

    /// <summary>Whether the other object is an ancestor of this object, or this object itself.</summary>
    public bool IsChildOf(SceneObject other)
    {
        for (var o = this; o is not null; o = o.parent)
        {
            if (ReferenceEquals(o, other)) return true;
        }
        return false;
    }

    /// <summary>Returns a child by its name, or a descendant by a path of names with slashes. Inactive ones are found, too.</summary>
    public SceneObject? Find(string path) => Find(this, path);

    static SceneObject? Find(SceneObject from, ReadOnlySpan<char> path)
    {
        var slash = path.IndexOf('/');
        var name = slash < 0 ? path : path[..slash];
        foreach (var child in from.children)
        {
            if (!name.SequenceEqual(child.Name)) continue;
            if (slash < 0) return child;
            if (Find(child, path[(slash + 1)..]) is { } found) return found;
        }
        return null;
    }

    public Scene? Scene => Root.scene;

    /// <summary>Whether the object stays when scenes are loaded. Only possible for root objects.</summary>
    public bool Persistent
    {
        get => ReferenceEquals(Scene, Scenes.Permanent);
        set
        {
            if (value == Persistent) return;
            if (parent is not null)
            {
                EngineLog.Warning($"Only root objects can be persistent; \"{Path}\" has a parent.");
                return;
            }
            Remove();
            Insert(null, value ? Scenes.Permanent : Scenes.Active);
            Refresh();
        }
    }

    public int Layer { get => layer; set => layer = value; }

    internal string Path => parent is null ? Name : $"{parent.Path}/{Name}";

    void Insert(SceneObject? parent, Scene? scene)
    {
        this.parent = parent;
        this.scene = scene;
        Siblings?.Add(this);
        parent?.TellChildrenChanged();
    }

    void Remove()
    {
        Siblings?.Remove(this);
        var parent = this.parent;
        this.parent = null;
        scene = null;
        parent?.TellChildrenChanged();
    }

    // Activity

    public bool Active
    {
        get => active;
        set
        {
            if (active == value) return;
            active = value;
            Refresh();
        }
    }

    public bool ActiveInHierarchy { get; private set; }

    /// <summary>
    /// Updates <see cref="ActiveInHierarchy"/> of this object and its descendants. If they become active, first calls OnCreated of all
    /// their components, then OnEnabled.
    /// </summary>
    void Refresh()
    {
        var on = active && !dying && (parent?.ActiveInHierarchy ?? scene is not null);
        if (on == ActiveInHierarchy) return;

        using var changed = Scratch<Component>.Take();
        SwitchTree(on, changed.Items);
        if (on)
        {
            foreach (var c in changed.Items) c.TellCreated();
            foreach (var c in changed.Items) c.TellEnabled();
        }
        else
        {
            foreach (var c in changed.Items)
            {
                c.TellDisabled();
                c.StopAllRoutines();
            }
        }
    }

    void SwitchTree(bool on, List<Component> changed)
    {
        ActiveInHierarchy = on;
        changed.AddRange(components);
        foreach (var child in children)
        {
            if (child.active && child.ActiveInHierarchy != on) child.SwitchTree(on, changed);
        }
    }

    // Copying and destroying

    /// <summary>
    /// Copies the object and its descendants, with the authored fields of their components. References to objects inside the tree are
    /// replaced by references to their copies. <paramref name="prepare"/> is called with the copy before the OnCreated of any component.
    /// </summary>
    public SceneObject Instantiate(SceneObject? parent = null, bool keepWorldPlacement = false, Action<SceneObject>? prepare = null)
    {
        var copy = Copying.CopyTree(this);
        if (keepWorldPlacement && this.parent is not null)
        {
            copy.LocalScale = WorldScale;
            copy.Rotation = Rotation;
            copy.Position = Position;
        }
        copy.Awaken(parent, keepWorldPlacement, prepare);
        return copy;
    }

    /// <summary>Prepares a tree that isn't in a scene yet, and adds it to a scene.</summary>
    internal void Awaken(SceneObject? parent, bool keepWorldPlacement, Action<SceneObject>? prepare)
    {
        prepare?.Invoke(this);
        if (!IsDestroyed && this.parent is null && scene is null) SetParent(parent, keepWorldPlacement);
    }

    internal void Awaken(Scene scene)
    {
        Insert(null, scene);
        Refresh();
    }

    /// <summary>
    /// Destroys the object and its descendants at the end of the frame, after a delay in seconds. Until then, they exist and can be found.
    /// </summary>
    public void Destroy(float delay = 0) => Lifecycle.DestroyLater(this, delay);

    public void DestroyNow()
    {
        if (IsDestroyed || dying) return;
        using var objects = Scratch<SceneObject>.Take();
        using var allComponents = Scratch<Component>.Take();
        CollectTree(objects.Items, allComponents.Items);
        foreach (var o in objects.Items) o.dying = true;
        Refresh();
        foreach (var c in allComponents.Items) c.TellDestroyed();
        foreach (var o in objects.Items) o.TellDestroyed();
        Remove();
        MarkTreeDestroyed();
    }

    void CollectTree(List<SceneObject> objects, List<Component> allComponents)
    {
        objects.Add(this);
        allComponents.AddRange(components);
        foreach (var child in children) child.CollectTree(objects, allComponents);
    }

    void TellDestroyed()
    {
        Engine.Raise(Destroyed, this);
        Destroyed = null;
    }

    void MarkTreeDestroyed()
    {
        foreach (var child in children) child.MarkTreeDestroyed();
        foreach (var c in components) c.MarkDestroyed();
        MarkDestroyed();
    }

    // Notifications

    void TellParentChanged()
    {
        Placement?.ParentChanged();
        Tell(Notice.Parent);
        for (var i = 0; i < children.Count; i++) children[i].TellParentChanged();
    }

    void TellChildrenChanged() => Tell(Notice.Children);
    internal void TellRectChanged() => Tell(Notice.Rect);

    internal void TellTree(Notice notice, bool on = false)
    {
        Tell(notice, on);
        for (var i = 0; i < children.Count; i++) children[i].TellTree(notice, on);
    }

    void Tell(Notice notice, bool on = false)
    {
        for (var i = 0; i < components.Count; i++) components[i].Tell(notice, on);
    }

    static float NotZero(float f) => f == 0 ? 1 : f;
}
