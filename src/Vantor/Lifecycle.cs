using System.Reflection;

namespace Vantor;

/// <summary>Calls the start and update callbacks of components, and destroys objects at the end of the frame.</summary>
static class Lifecycle
{
    static readonly UpdateList Updates = new("OnUpdate"), LateUpdates = new("OnLateUpdate");
    static List<Component> starting = new(256), spareStarting = new(256);
    static List<(EngineObject Object, double At)> dying = [], spareDying = [];

    /// <summary>
    /// Finds out which update callbacks the component's class overrides. This happens when the component is added, since many components
    /// are first enabled during a song, when there is no time for it.
    /// </summary>
    internal static void CacheCallbacks(Component c)
    {
        Updates.Hears(c.GetType());
        LateUpdates.Hears(c.GetType());
    }

    internal static void Enter(Component c, bool mustStart)
    {
        if (mustStart) starting.Add(c);
        Updates.Add(c);
        LateUpdates.Add(c);
    }

    internal static void Leave(Component c)
    {
        Updates.Remove(c);
        LateUpdates.Remove(c);
    }

    internal static void RunUpdates()
    {
        RunStarts();
        Updates.Begin();
        foreach (var c in Updates.Items) c?.TellUpdate();
        Updates.End();
    }

    internal static void RunLateUpdates()
    {
        RunStarts();
        LateUpdates.Begin();
        foreach (var c in LateUpdates.Items) c?.TellLateUpdate();
        LateUpdates.End();
    }

    static void RunStarts()
    {
        while (starting.Count > 0)
        {
            (starting, spareStarting) = (spareStarting, starting);
            spareStarting.Sort(UpdateList.ByAge);
            foreach (var c in spareStarting) c.TellStarted();
            spareStarting.Clear();
        }
    }

    internal static void DestroyLater(EngineObject o, float delay = 0) => dying.Add((o, delay > 0 ? Time.Now + delay : 0));

    internal static void RunDestructions()
    {
        // Repeated, since OnDestroyed may destroy further objects, which must also be removed in this frame.
        for (var found = true; found;)
        {
            found = false;
            (dying, spareDying) = (spareDying, dying);
            foreach (var entry in spareDying)
            {
                if (entry.At > Time.Now) dying.Add(entry);
                else
                {
                    found = true;
                    if (entry.Object is SceneObject o) o.DestroyNow();
                    else if (entry.Object is Component c) c.Object.Remove(c);
                }
            }
            spareDying.Clear();
        }
    }

    internal static void Reset()
    {
        Updates.Clear();
        LateUpdates.Clear();
        starting.Clear();
        dying.Clear();
    }
}

/// <summary>
/// The components that override one of the update callbacks, in the order of their creation. The list can be changed while the callbacks
/// are called.
/// </summary>
sealed class UpdateList(string callback)
{
    internal static readonly Comparison<Component> ByAge = static (a, b) => a.InstanceId.CompareTo(b.InstanceId);

    readonly Dictionary<Type, bool> hears = [];
    readonly List<Component?> items = new(1024);
    readonly List<Component> arrivals = new(64);
    bool running, hasGaps;

    internal ReadOnlySpan<Component?> Items => System.Runtime.InteropServices.CollectionsMarshal.AsSpan(items);

    internal bool Hears(Type type)
    {
        if (hears.TryGetValue(type, out var known)) return known;
        var method = type.GetMethod(callback, BindingFlags.Instance | BindingFlags.NonPublic, []);
        return hears[type] = method!.DeclaringType != typeof(Component);
    }

    internal void Add(Component c)
    {
        if (!Hears(c.GetType())) return;
        if (running) arrivals.Add(c);
        else Insert(c);
    }

    void Insert(Component c)
    {
        var at = items.Count;
        while (at > 0 && items[at - 1]!.InstanceId > c.InstanceId) at--;
        items.Insert(at, c);
    }

    internal void Remove(Component c)
    {
        if (!Hears(c.GetType()) || arrivals.Remove(c)) return;
        var at = IndexOf(c);
        if (at < 0) return;
        if (!running) items.RemoveAt(at);
        else
        {
            items[at] = null;
            hasGaps = true;
        }
    }

    int IndexOf(Component c)
    {
        for (var i = 0; i < items.Count; i++)
        {
            if (ReferenceEquals(items[i], c)) return i;
        }
        return -1;
    }

    internal void Begin() => running = true;

    internal void End()
    {
        running = false;
        if (hasGaps) items.RemoveAll(static c => c is null);
        hasGaps = false;
        foreach (var c in arrivals) Insert(c);
        arrivals.Clear();
    }

    internal void Clear()
    {
        items.Clear();
        arrivals.Clear();
        running = false;
        hasGaps = false;
    }
}
