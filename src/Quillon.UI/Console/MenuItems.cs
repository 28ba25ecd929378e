/*
 * Implements the console menu's entries as nodes of a tree, on a shared base that holds name,
 * parent, children and callback. A click runs the callback if there is one, and otherwise opens
 * the node as a page, so HasCallback decides how an entry behaves. The cycling entries use their
 * own Next as the callback, and their subclasses supply the list of values and the access to the
 * current one.
 */
namespace Quillon.UI.Console;

public abstract class BaseMenuItem : IMenuItem
{
    public string Name { get; set; } = "";
    public List<IMenuItem>? Children { get; set; }
    public IMenuItem? Parent { get; set; }
    public virtual Action? ActivateCallback { get; set; }
    public virtual Func<bool>? GetValueCallback { get; set; }
    public abstract MenuItemType ItemType { get; }
    public bool HasCallback => ActivateCallback != null;

    public virtual string GetRawLinkName() => Name;
    public virtual string GetLinkName() => GetRawLinkName();
    public void TriggerCallback() => ActivateCallback?.Invoke();
}

public sealed class FolderMenuItem : BaseMenuItem
{
    public FolderMenuItem(string name) => Name = name;

    public override MenuItemType ItemType => MenuItemType.Folder;
    /// <summary>A folder has no action: a click only opens it.</summary>
    public override Action? ActivateCallback { get => null; set { } }
    public override Func<bool>? GetValueCallback { get => null; set { } }
    /// <summary>
    /// GetFolderPath joins these texts, so folder B in folder A gives "A/B/".
    /// </summary>
    public override string GetRawLinkName() => Name + "/";
}

public sealed class ButtonMenuItem : BaseMenuItem
{
    public ButtonMenuItem(Action? activateCallback) => ActivateCallback = activateCallback;

    public override MenuItemType ItemType => MenuItemType.Button;
}

public sealed class ToggleMenuItem : BaseMenuItem
{
    public ToggleMenuItem(Action? activateCallback, Func<bool>? getValueCallback)
    {
        ActivateCallback = activateCallback;
        GetValueCallback = getValueCallback;
    }

    public override MenuItemType ItemType => MenuItemType.Toggle;
    /// <summary>
    /// The value is read anew for each text, and a missing value callback counts as unticked.
    /// </summary>
    public override string GetLinkName() => (this.GetToggleValue() ? "☑ " : "☐ ") + Name;
}

/// <summary>An entry with one of several values. Each press chooses the next one.</summary>
public abstract class CyclingMenuItem<T> : BaseMenuItem
{
    protected CyclingMenuItem() => ActivateCallback = Next;

    public override MenuItemType ItemType => MenuItemType.Enum;
    public override Func<bool> GetValueCallback => static () => false;
    protected abstract IList<T> Values { get; }
    protected abstract T? Value { get; set; }

    public override string GetRawLinkName() => $"{Name} > {Value}";

    public void Next()
    {
        var values = Values;
        // A current value that isn't in the list has index -1, so the first value comes next. With
        // three values, index 2 gives 3 % 3 = 0, which is back to the first.
        if (values.Count > 0) Value = values[(values.IndexOf(Value!) + 1) % values.Count];
    }
}

public sealed class EnumMenuItem<T>(Action<T> setEnumCallback, Func<T> getEnumCallback) : CyclingMenuItem<T>
{
    public Func<T> GetEnumCallback { get; set; } = getEnumCallback;
    public Action<T> SetEnumCallback { get; set; } = setEnumCallback;

    protected override T? Value { get => GetEnumCallback(); set => SetEnumCallback(value!); }
    /// <summary>
    /// The type is only checked when the values are read, so a type that isn't an enum fails at the
    /// first press and not on creation.
    /// </summary>
    protected override IList<T> Values =>
        typeof(T).IsEnum ? (T[])Enum.GetValues(typeof(T)) : throw new ArgumentException($"Argumnent {typeof(T).FullName} is not an Enum");
}

/// <summary>
/// The list isn't copied, so changes to it count from the next press.
/// </summary>
public class ListMenuItem<T>(IList<T> items, Action<T> setItemCallback, Func<T?> getItemCallback) : CyclingMenuItem<T>
{
    public Func<T?> GetItemCallback { get; set; } = getItemCallback;
    public Action<T> SetItemCallback { get; set; } = setItemCallback;

    protected override T? Value { get => GetItemCallback(); set => SetItemCallback(value!); }
    protected override IList<T> Values => items;
}

public sealed class ArrayMenuItem<T>(T[] items, Action<T> setItemCallback, Func<T?> getItemCallback)
    : ListMenuItem<T>(items, setItemCallback, getItemCallback);
