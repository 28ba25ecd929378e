using System.Collections;
using Kestrine.Workshop.Controls;

namespace Kestrine.Automation.Interface;

/// <summary>A toggle of either kind: the game's own, or a plain one.</summary>
sealed record AnyToggle(UIToggle? Own, Toggle? Plain)
{
    public SceneObject Object => Own ? Own.Object : Plain!.Object;

    public bool IsOn
    {
        get => Own ? Own.IsOn : Plain!.IsOn;
        set
        {
            if (Own) Own.IsOn = value;
            else Plain!.IsOn = value;
        }
    }

    public bool Interactable => Own ? Own.FullyInteractable && !Own.Locked : Plain!.Interactable;

    public static AnyToggle? Find(TrialwickObjectPath path)
    {
        var (own, plain) = path.GetNearest<UIToggle, Toggle>();
        return own || plain ? new(own, plain) : null;
    }
}

public sealed class GameToggleToggleStep : TrialwickStep<Toggle_toggle_stepContext>
{
    TrialwickObjectPath objectPath = null!;

    protected override void Setup(Toggle_toggle_stepContext context) => objectPath = ReadObjectPath(context.object_path());

    protected override IEnumerator? RunCoroutineAction()
    {
        if (AnyToggle.Find(objectPath) is not { } toggle)
        {
            LogError($"Can't find object {objectPath}{objectPath.Diagnose(typeof(UIToggle), typeof(Toggle))}");
            yield break;
        }
        ShowTouch(toggle.Object);
        toggle.IsOn = !toggle.IsOn;
        Log("Toggled " + objectPath);
        yield return WaitUntil(() => InputEnabled);
    }
}

public sealed class GameSetToggleStateStep : TrialwickStep<Set_toggle_stepContext>
{
    TrialwickObjectPath objectPath = null!;
    bool targetState;

    protected override void Setup(Set_toggle_stepContext context)
    {
        objectPath = ReadObjectPath(context.object_path());
        targetState = ReadOnOrOff(context.on_or_off());
    }

    protected override IEnumerator? RunCoroutineAction()
    {
        if (AnyToggle.Find(objectPath) is not { } toggle)
        {
            LogError($"Can't find toggle {objectPath}.{objectPath.Diagnose(typeof(UIToggle), typeof(Toggle))}");
            yield break;
        }
        if (toggle.IsOn != targetState)
        {
            ShowTouch(toggle.Object);
            toggle.IsOn = targetState;
        }
        yield return null;
    }
}

public sealed class SetSliderStep : TrialwickStep<Set_slider_stepContext>
{
    TrialwickObjectPath objectPath = null!;
    ITrialwickValue value = null!;
    bool isNormalized;

    protected override void Setup(Set_slider_stepContext context)
    {
        objectPath = ReadObjectPath(context.object_path());
        value = ReadValue(context.value());
        isNormalized = context.NORMALIZED() != null;
    }

    protected override void RunAction()
    {
        var wanted = value.GetFloatValue();
        if (objectPath.GetNearest<Slider>() is not { } slider)
        {
            LogError($"Slider component missing from {objectPath}{objectPath.Diagnose(typeof(Slider))}");
            return;
        }
        ShowTouch(slider.Object);
        slider.Value = isNormalized ? float.Lerp(slider.Min, slider.Max, Math.Clamp(wanted, 0, 1)) : wanted;
    }
}

/// <summary>Chooses an option of a dropdown, counted from 1. Numbers beyond the last option choose the last one.</summary>
public sealed class SetDropdownStep : TrialwickStep<Set_dropdown_stepContext>
{
    TrialwickObjectPath objectPath = null!;
    ITrialwickValue value = null!;

    protected override void Setup(Set_dropdown_stepContext context)
    {
        objectPath = ReadObjectPath(context.object_path());
        value = ReadValue(context.value());
    }

    protected override void RunAction()
    {
        var wanted = value.GetIntValue();
        if (objectPath.GetNearest<ToolDropDown>() is not { } dropdown)
        {
            LogError($"There are no dropdowns present at {objectPath}{objectPath.Diagnose()}");
            return;
        }
        if (wanted < 1 || dropdown.Count == 0)
        {
            LogError($"{objectPath} has no option {wanted}");
            return;
        }

        if (wanted > dropdown.Count)
            Log("Desired value is beyond the scope of the dropdown, setting dropdown to last value. "
                + $"Desired value: {wanted}, Dropdown length: {dropdown.Count}");

        ShowTouch(dropdown.Object);
        dropdown.Choose(Math.Min(wanted, dropdown.Count) - 1);
    }
}

public sealed class GameEnterTextStep : TrialwickStep<Enter_text_stepContext>
{
    TrialwickObjectPath objectPath = null!;
    ITrialwickValue textValue = null!;

    protected override void Setup(Enter_text_stepContext context)
    {
        objectPath = ReadObjectPath(context.object_path());
        textValue = ReadValue(context.value());
    }

    protected override void RunAction()
    {
        if (objectPath.GetComponent<InputField>() is not { } field)
        {
            LogError($"Can't find InputField component at: {objectPath}.{objectPath.Diagnose(typeof(InputField))}");
            return;
        }
        var text = textValue.GetStringValue();
        Log("Setting input field text to : " + text);
        ShowTouch(field.Object);
        field.Text = text;
    }
}
