namespace Quillon.UI.Animation.Paths;

/// <summary>Registers its object under a name, by which animations of other screens can find it.</summary>
public sealed class FlowTransformProxy : Component
{
    static readonly Dictionary<string, List<FlowTransformProxy>> TransformProxyLookup = [];

    static FlowTransformProxy() => Engine.Resetting += TransformProxyLookup.Clear;

    [Authored] string identifier = "";
    /// <summary>Whether the object is registered automatically. Otherwise, <see cref="UpdateProxy"/> must be called.</summary>
    [Authored] bool autoUpdateProxy = true;

    public string Identifier => identifier;

    public void Set(string name)
    {
        Clear();
        identifier = name;
        TryUpdateProxy();
    }

    public void TryUpdateProxy()
    {
        if (autoUpdateProxy) UpdateProxy();
    }

    public void UpdateProxy()
    {
        if (identifier.Length == 0) return;
        if (!TransformProxyLookup.TryGetValue(identifier, out var proxies)) TransformProxyLookup[identifier] = proxies = [];
        if (!proxies.Contains(this)) proxies.Add(this);
    }

    public void Clear()
    {
        if (TransformProxyLookup.TryGetValue(identifier, out var proxies) && proxies.Remove(this) && proxies.Count == 0)
            TransformProxyLookup.Remove(identifier);
    }

    /// <summary>Returns all proxies with the name, in the order in which they were registered. Null if there are none.</summary>
    public static IReadOnlyList<FlowTransformProxy>? GetAllProxies(string name) => TransformProxyLookup.GetValueOrDefault(name);

    /// <summary>Returns the proxy that was registered last with the name and still exists. Null if there is none.</summary>
    public static FlowTransformProxy? GetProxy(string name)
    {
        if (!TransformProxyLookup.TryGetValue(name, out var proxies)) return null;
        // A proxy that was never active isn't notified when it is destroyed, and so is still in the list.
        while (proxies.Count > 0 && proxies[^1] == null) proxies.RemoveAt(proxies.Count - 1);
        if (proxies.Count > 0) return proxies[^1];
        TransformProxyLookup.Remove(name);
        return null;
    }

    public static SceneObject? GetTransform(string name) => GetProxy(name) is { } proxy && proxy != null ? proxy.Object : null;

    protected override void OnEnabled() => TryUpdateProxy();
    protected override void OnDisabled() => Clear();
    protected override void OnDestroyed() => Clear();
}
