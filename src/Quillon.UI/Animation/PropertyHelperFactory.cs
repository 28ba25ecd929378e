namespace Quillon.UI.Animation;

/// <summary>Lets animations fade, colour and fill a further kind of thing.</summary>
public interface IPropertyHelperPlugin
{
    /// <summary>The lowest is asked first.</summary>
    int Order { get; }
    /// <summary>Null for targets of other kinds.</summary>
    MaterialHelper? TryCreateHelper(SceneObject target);
}

/// <summary>Finds what animates the look of an object.</summary>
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
