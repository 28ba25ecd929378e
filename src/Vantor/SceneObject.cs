using System.Diagnostics.CodeAnalysis;
using Vantor.UI;

namespace Vantor;

/// <summary>A named place in the scene's tree that components live on. Left-handed, y up, forward is +z.</summary>
public sealed class SceneObject : EngineObject
{
    public SceneObject(string name = "", SceneObject? parent = null, bool active = true) => throw null!;

    /// <summary>Raised once when the object goes, whether or not it was ever active.</summary>
    public event Action<SceneObject>? Destroyed { add => throw null!; remove => throw null!; }

    // Tree
    public SceneObject? Parent { get => throw null!; set => SetParent(value); }
    public void SetParent(SceneObject? parent, bool keepWorldPlacement = true) => throw null!;
    public IReadOnlyList<SceneObject> Children => throw null!;
    /// <summary>Order among siblings; in the UI, also the order of drawing.</summary>
    public int SiblingIndex { get => throw null!; set => throw null!; }
    public SceneObject Root => throw null!;
    public bool IsChildOf(SceneObject other) => throw null!;
    /// <summary>A child by name or by a path of names with slashes; inactive ones are found too.</summary>
    public SceneObject? Find(string path) => throw null!;
    public Scene? Scene => throw null!;
    /// <summary>Root objects with this mark survive scene loads.</summary>
    public bool Persistent { get => throw null!; set => throw null!; }
    public int Layer { get => throw null!; set => throw null!; }

    // Activity
    public bool Active { get => throw null!; set => throw null!; }
    public bool ActiveInHierarchy => throw null!;

    // Components. T may be a class or an interface.
    /// <summary>Adds a component; <paramref name="prepare"/> runs before it hears that it was created.</summary>
    public T Add<T>(Action<T>? prepare = null) where T : Component, new() => throw null!;
    public Component Add(Type type, Action<Component>? prepare = null) => throw null!;
    public T? Get<T>() where T : class => throw null!;
    public Component? Get(Type type) => throw null!;
    public bool TryGet<T>([NotNullWhen(true)] out T? found) where T : class => throw null!;
    public T[] GetAll<T>() where T : class => throw null!;
    public T? GetInChildren<T>(bool includeInactive = false) where T : class => throw null!;
    public T[] GetAllInChildren<T>(bool includeInactive = false) where T : class => throw null!;
    public void GetAllInChildren<T>(List<T> into, bool includeInactive = false) where T : class => throw null!;
    public T? GetInParents<T>(bool includeInactive = false) where T : class => throw null!;
    public IReadOnlyList<Component> Components => throw null!;

    /// <summary>The object's rectangle, on objects of the UI.</summary>
    public UIRect? Rect => throw null!;

    // Placement. On objects with a rectangle, LocalPosition is the pivot's place relative to the parent's pivot,
    // and setting it moves the rectangle.
    public Vector3 LocalPosition { get => throw null!; set => throw null!; }
    public Quaternion LocalRotation { get => throw null!; set => throw null!; }
    /// <summary>Degrees about x, y and z, applied in the order z, x, y.</summary>
    public Vector3 LocalAngles { get => throw null!; set => throw null!; }
    public Vector3 LocalScale { get => throw null!; set => throw null!; }
    public Vector3 Position { get => throw null!; set => throw null!; }
    public Quaternion Rotation { get => throw null!; set => throw null!; }
    public Vector3 WorldScale => throw null!;
    public ref readonly Matrix4x4 LocalToWorld => throw null!;
    public Matrix4x4 WorldToLocal => throw null!;
    public Vector3 Forward => throw null!;
    public Vector3 Up => throw null!;
    public Vector3 Right => throw null!;
    public Vector3 ToWorld(Vector3 localPoint) => throw null!;
    public Vector3 ToLocal(Vector3 worldPoint) => throw null!;
    /// <summary>Raised by any change of world placement since the flag was last cleared.</summary>
    public bool PlacementChanged { get => throw null!; set => throw null!; }

    // Copies and ends
    /// <summary>
    /// Copies the tree with its components' authored fields, references inside it remapped.
    /// <paramref name="prepare"/> gets the copy's root before any component hears that it was created.
    /// </summary>
    public SceneObject Instantiate(SceneObject? parent = null, bool keepWorldPlacement = false, Action<SceneObject>? prepare = null) => throw null!;
    /// <summary>Destroys the tree at the end of this frame; until then it exists and is listed.</summary>
    public void Destroy(float delay = 0) => throw null!;
    public void DestroyNow() => throw null!;

    /// <summary>An active object by name, or by "/Root/Child" from the roots.</summary>
    public static SceneObject? FindInScenes(string path) => throw null!;
    /// <summary>Every living component of a class or interface, in any loaded scene.</summary>
    public static T[] FindAll<T>(bool includeInactive = false) where T : class => throw null!;
}
