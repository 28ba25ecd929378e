namespace Quillon.UI.Animation.Paths;

/// <summary>Makes its object known by a name, so that an animation can find what another screen brings along.</summary>
public sealed class FlowTransformProxy : Component
{
    static readonly Dictionary<string, List<FlowTransformProxy>> TransformProxyLookup = [];

    static FlowTransformProxy() => Engine.Resetting += TransformProxyLookup.Clear;

    [Authored] string identifier = "";

    public string Identifier => identifier;

    public void Set(string name)
    {
        Clear();
        identifier = name;
        if (IsActiveAndEnabled) UpdateProxy();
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

    /// <summary>The object that took the name last, of those that still have it.</summary>
    public static SceneObject? GetTransform(string name) =>
        TransformProxyLookup.TryGetValue(name, out var proxies) && proxies.FindLast(proxy => proxy != null) is { } last ? last.Object : null;

    protected override void OnEnabled() => UpdateProxy();
    protected override void OnDisabled() => Clear();
    protected override void OnDestroyed() => Clear();
}
