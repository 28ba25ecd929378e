using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Vantor.UI;

namespace Vantor;

/// <summary>
/// A behaviour of a scene object. It is constructed, its authored fields are set, and it is injected. Then its methods are called in this
/// order: created (once, when first active in the hierarchy), enabled, started (before its first frame), the updates, disabled, destroyed.
/// </summary>
public abstract class Component : EngineObject
{
    SceneObject? owner;
    List<Routine>? routines;
    /// <summary>
    /// The calls that a template has connected to this component's events. Copies of the component get calls of their own.
    /// </summary>
    internal List<Templates.EventWire>? Wires;
    bool enabled = true, heardCreated, heardEnabled, heardStarted, heardDestroyed;

    public SceneObject Object => owner!;
    public override string Name { get => Object.Name; set => Object.Name = value; }
    public bool IsActiveAndEnabled => enabled && !IsDestroyed && Object.ActiveInHierarchy;

    [Authored]
    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value) return;
            enabled = value;
            if (value) TellEnabled();
            else TellDisabled();
        }
    }

    protected virtual void OnCreated() { }
    protected virtual void OnEnabled() { }
    protected virtual void OnStarted() { }
    protected virtual void OnUpdate() { }
    protected virtual void OnLateUpdate() { }
    protected virtual void OnDisabled() { }
    /// <summary>Called when the component is destroyed, but only if <see cref="OnCreated"/> was called before.</summary>
    protected virtual void OnDestroyed() { }
    protected virtual void OnPaused(bool paused) { }
    protected virtual void OnFocusChanged(bool focused) { }
    protected virtual void OnQuit() { }
    /// <summary>Called when the size of the object's rectangle has changed.</summary>
    protected virtual void OnRectChanged() { }
    /// <summary>Called when the object or one of its ancestors has got another parent.</summary>
    protected virtual void OnParentChanged() { }
    protected virtual void OnChildrenChanged() { }
    /// <summary>
    /// Called once for each component of a template, after all the template's fields are set and before anything is active. Calculate
    /// derived values here, and store them in authored fields, which may be private: only these are copied.
    /// </summary>
    protected virtual void OnValidate() { }
    /// <summary>
    /// Called as soon as the component is added to its object, before any field is set: the place to add other components that it requires.
    /// </summary>
    internal virtual void OnAttached() { }

    /// <summary>Starts a routine, and runs its first step at once. Null if the object is inactive or destroyed.</summary>
    public Routine? StartRoutine(IEnumerator steps)
    {
        if (IsDestroyed || !Object.ActiveInHierarchy) return null;
        var routine = new Routine(steps);
        routines ??= [];
        routines.RemoveAll(static r => r.IsDone);
        routines.Add(routine);
        routine.Begin();
        return routine;
    }

    public void StopRoutine(Routine? routine) => routine?.Stop();

    public void StopAllRoutines()
    {
        if (routines is null) return;
        for (var i = routines.Count - 1; i >= 0 && i < routines.Count; i--) routines[i].Stop();
        routines.RemoveAll(static r => r.IsDone);
    }

    /// <summary>Destroys only this component, at the end of the frame.</summary>
    public void Destroy() => Lifecycle.DestroyLater(this);

    // These methods call those of the object, to keep the code of components short.
    public T? Get<T>() where T : class => Object.Get<T>();
    public bool TryGet<T>([NotNullWhen(true)] out T? found) where T : class => Object.TryGet(out found);
    public T? GetInChildren<T>(bool includeInactive = false) where T : class => Object.GetInChildren<T>(includeInactive);
    public T[] GetAllInChildren<T>(bool includeInactive = false) where T : class => Object.GetAllInChildren<T>(includeInactive);
    public T? GetInParents<T>(bool includeInactive = false) where T : class => Object.GetInParents<T>(includeInactive);
    public UIRect Rect => Object.Rect!;

    // The engine calls these methods. An exception in a callback is logged, and doesn't affect other callbacks.

    internal void Attach(SceneObject to)
    {
        owner = to;
        Lifecycle.CacheCallbacks(this);
        OnAttached();
    }

    internal void Validate() => OnValidate();

    internal void TellCreated()
    {
        if (heardCreated || IsDestroyed || !Object.ActiveInHierarchy) return;
        heardCreated = true;
        try { OnCreated(); }
        catch (Exception e) { Report(e); }
    }

    internal void TellEnabled()
    {
        if (heardEnabled || !heardCreated || heardDestroyed || !IsActiveAndEnabled) return;
        heardEnabled = true;
        Lifecycle.Enter(this, mustStart: !heardStarted);
        try { OnEnabled(); }
        catch (Exception e) { Report(e); }
    }

    internal void TellStarted()
    {
        if (heardStarted || !heardEnabled) return;
        heardStarted = true;
        try { OnStarted(); }
        catch (Exception e) { Report(e); }
    }

    internal void TellCreatedAgain()
    {
        if (!heardCreated) return;
        heardCreated = false;
        TellCreated();
    }

    internal void TellStartedAgain()
    {
        heardStarted = false;
        TellStarted();
    }

    internal void TellUpdate()
    {
        try { OnUpdate(); }
        catch (Exception e) { Report(e); }
    }

    internal void TellLateUpdate()
    {
        try { OnLateUpdate(); }
        catch (Exception e) { Report(e); }
    }

    internal void TellDisabled()
    {
        if (!heardEnabled) return;
        heardEnabled = false;
        Lifecycle.Leave(this);
        try { OnDisabled(); }
        catch (Exception e) { Report(e); }
    }

    internal void TellDestroyed()
    {
        StopAllRoutines();
        if (!heardCreated || heardDestroyed) return;
        heardDestroyed = true;
        try { OnDestroyed(); }
        catch (Exception e) { Report(e); }
    }

    internal void Tell(Notice notice, bool on = false)
    {
        if (!heardCreated || heardDestroyed) return;
        try
        {
            switch (notice)
            {
                case Notice.Paused: OnPaused(on); break;
                case Notice.Focus: OnFocusChanged(on); break;
                case Notice.Quit: OnQuit(); break;
                case Notice.Rect: OnRectChanged(); break;
                case Notice.Parent: OnParentChanged(); break;
                case Notice.Children: OnChildrenChanged(); break;
            }
        }
        catch (Exception e) { Report(e); }
    }

    void Report(Exception e) => EngineLog.Exception(e, $"{GetType().Name} on \"{owner?.Path}\"");
}

enum Notice : byte { Paused, Focus, Quit, Rect, Parent, Children }
