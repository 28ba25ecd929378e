using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Vantor.UI;

namespace Vantor;

/// <summary>
/// A behaviour on a scene object. It is made, gets its authored fields, is injected, and then hears, in this order:
/// created (once, when first active in the hierarchy), enabled, started (before its first frame), the updates, disabled, destroyed.
/// </summary>
public abstract class Component : EngineObject
{
    public SceneObject Object => throw null!;
    public override string Name { get => Object.Name; set => Object.Name = value; }
    public bool Enabled { get => throw null!; set => throw null!; }
    public bool IsActiveAndEnabled => throw null!;

    protected virtual void OnCreated() { }
    protected virtual void OnEnabled() { }
    protected virtual void OnStarted() { }
    protected virtual void OnUpdate() { }
    protected virtual void OnLateUpdate() { }
    protected virtual void OnDisabled() { }
    /// <summary>Only components that heard that they were created hear this.</summary>
    protected virtual void OnDestroyed() { }
    protected virtual void OnPaused(bool paused) { }
    protected virtual void OnFocusChanged(bool focused) { }
    protected virtual void OnQuit() { }
    /// <summary>The object's rectangle changed its size.</summary>
    protected virtual void OnRectChanged() { }
    protected virtual void OnParentChanged() { }
    protected virtual void OnChildrenChanged() { }
    /// <summary>Runs once on a whole template after all its fields are set, before anything is active: the place for derived values.</summary>
    protected internal virtual void OnValidate() { }

    /// <summary>Runs the first step at once. Null when the object is inactive or gone.</summary>
    public Routine? StartRoutine(IEnumerator steps) => throw null!;
    public void StopRoutine(Routine? routine) => throw null!;
    public void StopAllRoutines() => throw null!;

    /// <summary>Destroys this component alone, at the end of the frame.</summary>
    public void Destroy() => throw null!;

    // The same look-ups as on the object, for brevity in components.
    public T? Get<T>() where T : class => Object.Get<T>();
    public bool TryGet<T>([NotNullWhen(true)] out T? found) where T : class => Object.TryGet(out found);
    public T? GetInChildren<T>(bool includeInactive = false) where T : class => Object.GetInChildren<T>(includeInactive);
    public T[] GetAllInChildren<T>(bool includeInactive = false) where T : class => Object.GetAllInChildren<T>(includeInactive);
    public T? GetInParents<T>(bool includeInactive = false) where T : class => Object.GetInParents<T>(includeInactive);
    public UIRect Rect => Object.Rect!;
}
