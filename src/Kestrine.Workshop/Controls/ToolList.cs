/*
 * Builds tool panels from templates, which Add instantiates as children of this object. The other
 * methods fill in the new control, connect its callback and mostly return it, so that the caller
 * can change it later. Row and Column return nested lists, which are filled in the same way.
 */
using Kestrine.Screens.PrizeStage;

namespace Kestrine.Workshop.Controls;

/// <summary>Creates the controls of the developer tools' panels: one below another, or side by side in a row.</summary>
public sealed class ToolList : Component
{
    [Inject] readonly VantorFactory vantorFactory = null!;

    public ToolList Row() => Add<ToolList>("row");
    /// <summary>Adds a column for controls that are shown and hidden together.</summary>
    public ToolList Column() => Add<ToolList>("column");

    public UIButtonText Button(string text, Action pressed)
    {
        var button = Add<UIButtonText>("button");
        button.SetText(text);
        button.AddListener(pressed);
        return button;
    }

    public void BoxButton(GachaBoxTemplate box, Action pressed)
    {
        var button = Add<UIButtonText>("box_button");
        button.SetText(box.idLabel);
        button.AddListener(pressed);
        button.Object.GetInChildren<GachaBox2DElement>()!.Setup(box);
    }

    /// <summary>
    /// Setup selects the first option without raising Chosen, so the callback hears only of later
    /// choices.
    /// </summary>
    public ToolDropDown DropDown(IReadOnlyList<string> options, Action<int>? chosen = null)
    {
        var dropDown = Add<ToolDropDown>("drop_down");
        dropDown.Setup(options);
        dropDown.Chosen += chosen;
        return dropDown;
    }

    public ToolNumberField NumberField(string text, int? value = null)
    {
        var field = Add<ToolNumberField>("number_field");
        field.Setup(text, value);
        return field;
    }

    /// <summary>
    /// Reuses the number field's template for free text. The text is checked only by
    /// ToolNumberField.TryRead, which a caller of this method has no need to call.
    /// </summary>
    public InputField TextField(string text) =>
        // Finds inactive fields, too, since a dialog is set up before it is shown.
        NumberField(text).GetInChildren<TamberTextInputField>(includeInactive: true)!;

    public UIToggle Toggle(string text, bool isOn, Action<bool> changed)
    {
        var toggle = Add<UIToggle>("toggle");
        // The label is looked up under the toggle's parent, so the template must keep a child
        // called "Label" there.
        toggle.Object.Parent!.Find("Label")!.Get<TamberText>()!.SetLocalisedText(text);
        // Set before the listener is added, so that the initial value doesn't call changed.
        toggle.IsOn = isOn;
        toggle.AddToggleChangedEvent(change => changed(change.NowOn));
        return toggle;
    }

    public TamberText Status(string text = "")
    {
        var status = Add<TamberText>("status");
        status.SetLocalisedText(text);
        return status;
    }

    public void Clear() => GameObjectUtils.DestroyChildren(Object, removeFromParent: true);

    /// <summary>
    /// The name is a path below "workshop/", such as "workshop/row". A template that can't be
    /// loaded throws here.
    /// </summary>
    T Add<T>(string template) where T : Component =>
        vantorFactory.InstantiateFromPrefab<T>(Assets.Load<Template>("workshop/" + template)!.Original, Object)!;
}
