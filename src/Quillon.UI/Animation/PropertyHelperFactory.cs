namespace Quillon.UI.Animation;

/// <summary>Lets animations fade, colour and fill further types of components.</summary>
public interface IPropertyHelperPlugin
{
    /// <summary>Plugins with a lower order are tried first.</summary>
    int Order { get; }
    /// <summary>Creates a helper for the target. Null if the plugin doesn't support such an object.</summary>
    MaterialHelper? TryCreateHelper(SceneObject target);
}

/// <summary>Creates helpers, which change the look of objects during animations.</summary>
public static class PropertyHelperFactory
{
    static readonly List<IPropertyHelperPlugin> plugins = [];

    static PropertyHelperFactory() => Engine.Resetting += plugins.Clear;

    public static void AddPlugin(IPropertyHelperPlugin plugin)
    {
        plugins.Add(plugin);
        plugins.Sort(static (a, b) => a.Order.CompareTo(b.Order));
    }

    public static void RemovePlugin(IPropertyHelperPlugin plugin) => plugins.Remove(plugin);

    public static MaterialHelper Create(SceneObject target)
    {
        foreach (var plugin in plugins)
        {
            if (plugin.TryCreateHelper(target) is { } helper) return helper;
        }
        return new(target);
    }
}
