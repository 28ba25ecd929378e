namespace Kestrine.Automation.Dialogs;

/// <summary>A dialog of the automation itself, shown over the game.</summary>
public abstract class TrialwickDialog : Component
{
    public virtual void Show() => FixFonts();

    protected void FixFonts()
    {
        if (TrialwickConfig.Load().LoadGameFont() is not { } font) return;
        foreach (var label in Object.GetAllInChildren<TextLabel>()) label.Font = font;
    }
}

public sealed class TrialwickDialogHelper
{
    [Inject] readonly DiContainer diContainer = null!;
    [Inject] readonly ITrialwickCanvasGetter canvasGetter = null!;

    /// <summary>Shows a dialog made from a template. Returns null if there is no canvas to show it on.</summary>
    public T? ShowDialog<T>(string template, Action<T>? onInstantiated = null) where T : TrialwickDialog
    {
        if (canvasGetter.GetUICanvas() is not { } canvas || Assets.Load<Template>(template) is not { } original) return null;
        var dialog = original.Instantiate(canvas.TrialwickUILayer.Object, prepare: copy =>
        {
            foreach (var component in copy.GetAllInChildren<Component>(includeInactive: true)) diContainer.Inject(component);
        }).Get<T>()!;
        onInstantiated?.Invoke(dialog);
        dialog.Show();
        return dialog;
    }
}
