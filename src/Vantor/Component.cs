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
    SceneObject? owner;
    List<Routine>? routines;
    /// <summary>Calls that a template wired to this component's events. Copies get their own.</summary>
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
    /// <summary>Called only if <see cref="OnCreated"/> was.</summary>
    protected virtual void OnDestroyed() { }
    protected virtual void OnPaused(bool paused) { }
    protected virtual void OnFocusChanged(bool focused) { }
    protected virtual void OnQuit() { }
    /// <summary>The object's rectangle changed its size.</summary>
    protected virtual void OnRectChanged() { }
    /// <summary>The object or one above it has another parent now.</summary>
    protected virtual void OnParentChanged() { }
    protected virtual void OnChildrenChanged() { }
    /// <summary>
    /// Runs once on a whole template after all its fields are set, before anything is active: the place for derived values.
    /// Keep them in authored fields (private ones do): copies get those and nothing else.
    /// </summary>
    protected virtual void OnValidate() { }
    /// <summary>
    /// Runs as soon as the component is on its object, before any field is set: the place to add other components that it requires.
    /// </summary>
    internal virtual void OnAttached() { }

    /// <summary>Runs the first step at once. Null when the object is inactive or gone.</summary>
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

    /// <summary>Destroys this component alone, at the end of the frame.</summary>
    public void Destroy() => Lifecycle.DestroyLater(this);

    // The same look-ups as on the object, for brevity in components.
    public T? Get<T>() where T : class => Object.Get<T>();
    public bool TryGet<T>([NotNullWhen(true)] out T? found) where T : class => Object.TryGet(out found);
    public T? GetInChildren<T>(bool includeInactive = false) where T : class => Object.GetInChildren<T>(includeInactive);
    public T[] GetAllInChildren<T>(bool includeInactive = false) where T : class => Object.GetAllInChildren<T>(includeInactive);
    public T? GetInParents<T>(bool includeInactive = false) where T : class => Object.GetInParents<T>(includeInactive);
    public UIRect Rect => Object.Rect!;

    // What the engine calls. An exception in a callback goes to the log and stops nothing else.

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
