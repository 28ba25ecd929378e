namespace Quillon.UI.Console;

/// <summary>
/// The developers' console: the log, and a menu to which any part of the game adds what developers may want to do.
/// Players have none, and then everything here does nothing. Whoever adds a path removes it when it can't be served any more.
/// </summary>
public sealed class ZephConsole : Component
{
    bool visible = true;

    public static ZephConsole? instance { get; private set; }
    public static bool Exists => instance;

    public ZephCustomMenu Menu { get; } = new();
    public event Action? OnVisiblityChanged;

    public bool Visible
    {
        get => visible;
        set
        {
            Enabled = visible = value;
            OnVisiblityChanged?.Invoke();
        }
    }

    public static ZephConsole Start(bool visible)
    {
        if (instance) return instance;
        var console = new SceneObject("ZephConsole").Add<ZephConsole>();
        console.Visible = visible;
        return console;
    }

    public static void AddMenu(string name, Action callback)
    {
        if (instance) instance.Menu.AddButton(name, callback);
    }

    public static void AddToggle(string name, Action toggleCallback, Func<bool> getterCallback)
    {
        if (instance) instance.Menu.AddToggle(name, toggleCallback, getterCallback);
    }

    public static void AddEnum<T>(string name, Action<T> setterCallback, Func<T> getterCallback)
    {
        if (instance) instance.Menu.AddEnum(name, setterCallback, getterCallback);
    }

    public static void AddList<T>(string name, IList<T> items, Action<T> setterCallback, Func<T?> getterCallback)
    {
        if (instance) instance.Menu.AddList(name, items, setterCallback, getterCallback);
    }

    public static void AddArray<T>(string name, T[] items, Action<T> setterCallback, Func<T?> getterCallback)
    {
        if (instance) instance.Menu.AddArray(name, items, setterCallback, getterCallback);
    }

    public static void RemoveMenu(string name)
    {
        if (instance) instance.Menu.Remove(name);
    }

    public static bool ActivateMenu(string name) => instance && instance.Menu.Activate(name);

    /// <summary>The console's plug-in of this kind, new if it had none.</summary>
    public T RegisterPlugin<T>() where T : Component, new() => Object.TryGet<T>(out var there) ? there : Object.Add<T>();

    protected override void OnCreated()
    {
        if (!instance) instance = this;
        Object.Persistent = true;
    }
}
