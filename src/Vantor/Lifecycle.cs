using System.Reflection;

namespace Vantor;

/// <summary>Who gets updates, who waits for its start, and who goes at the end of the frame.</summary>
static class Lifecycle
{
    static readonly UpdateList Updates = new("OnUpdate"), LateUpdates = new("OnLateUpdate");
    static List<Component> _starting = new(256), _spareStarting = new(256);
    static List<(EngineObject Object, double At)> _dying = [], _spareDying = [];

    /// <summary>Learns what its class hears. Many are enabled first in the middle of a play, which has no time for that.</summary>
    internal static void Meet(Component c)
    {
        Updates.Hears(c.GetType());
        LateUpdates.Hears(c.GetType());
    }

    internal static void Enter(Component c, bool mustStart)
    {
        if (mustStart) _starting.Add(c);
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
        while (_starting.Count > 0)
        {
            (_starting, _spareStarting) = (_spareStarting, _starting);
            _spareStarting.Sort(UpdateList.ByAge);
            foreach (var c in _spareStarting) c.TellStarted();
            _spareStarting.Clear();
        }
    }

    internal static void DestroyLater(EngineObject o, float delay = 0) => _dying.Add((o, delay > 0 ? Time.Now + delay : 0));

    internal static void RunDestructions()
    {
        // What is destroyed by a destroyed callback goes in this frame too.
        for (var found = true; found;)
        {
            found = false;
            (_dying, _spareDying) = (_spareDying, _dying);
            foreach (var entry in _spareDying)
            {
                if (entry.At > Time.Now) _dying.Add(entry);
                else
                {
                    found = true;
                    if (entry.Object is SceneObject o) o.DestroyNow();
                    else if (entry.Object is Component c) c.Object.Remove(c);
                }
            }
            _spareDying.Clear();
        }
    }

    internal static void Reset()
    {
        Updates.Clear();
        LateUpdates.Clear();
        _starting.Clear();
        _dying.Clear();
    }
}

/// <summary>
/// Components that override one of the update callbacks, in the order in which they were made; safe to change while it runs.
/// </summary>
sealed class UpdateList(string callback)
{
    internal static readonly Comparison<Component> ByAge = static (a, b) => a.InstanceId.CompareTo(b.InstanceId);

    readonly Dictionary<Type, bool> _hears = [];
    readonly List<Component?> _items = new(1024);
    readonly List<Component> _arrivals = new(64);
    bool _running, _hasGaps;

    internal ReadOnlySpan<Component?> Items => System.Runtime.InteropServices.CollectionsMarshal.AsSpan(_items);

    internal bool Hears(Type type)
    {
        if (_hears.TryGetValue(type, out var hears)) return hears;
        var method = type.GetMethod(callback, BindingFlags.Instance | BindingFlags.NonPublic, []);
        return _hears[type] = method!.DeclaringType != typeof(Component);
    }

    internal void Add(Component c)
    {
        if (!Hears(c.GetType())) return;
        if (_running) _arrivals.Add(c);
        else Insert(c);
    }

    void Insert(Component c)
    {
        var at = _items.Count;
        while (at > 0 && _items[at - 1]!.InstanceId > c.InstanceId) at--;
        _items.Insert(at, c);
    }

    internal void Remove(Component c)
    {
        if (!Hears(c.GetType()) || _arrivals.Remove(c)) return;
        var at = IndexOf(c);
        if (at < 0) return;
        if (!_running) _items.RemoveAt(at);
        else
        {
            _items[at] = null;
            _hasGaps = true;
        }
    }

    int IndexOf(Component c)
    {
        for (var i = 0; i < _items.Count; i++)
        {
            if (ReferenceEquals(_items[i], c)) return i;
        }
        return -1;
    }

    internal void Begin() => _running = true;

    internal void End()
    {
        _running = false;
        if (_hasGaps) _items.RemoveAll(static c => c is null);
        _hasGaps = false;
        foreach (var c in _arrivals) Insert(c);
        _arrivals.Clear();
    }

    internal void Clear()
    {
        _items.Clear();
        _arrivals.Clear();
        _running = _hasGaps = false;
    }
}
