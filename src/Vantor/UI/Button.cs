namespace Vantor.UI;

public class Button : Control, IPointerClick, ISubmit
{
    public event Action? Clicked;

    public virtual void OnPointerClick(PointerEvent e) => Click();
    public virtual void OnSubmit() => Click();

    /// <summary>Raises <see cref="Clicked"/>, even if the button can no longer be pressed.</summary>
    protected void RaiseClicked() => Clicked?.Invoke();

    void Click()
    {
        if (IsActiveAndEnabled && IsInteractable) RaiseClicked();
    }
}
