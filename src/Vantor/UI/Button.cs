namespace Vantor.UI;

public class Button : Control, IPointerClick, ISubmit
{
    public event Action? Clicked;

    public virtual void OnPointerClick(PointerEvent e) => Click();
    public virtual void OnSubmit() => Click();

    /// <summary>Raises <see cref="Clicked"/>, whether the button can still be pressed or not.</summary>
    protected void RaiseClicked() => Clicked?.Invoke();

    void Click()
    {
        if (IsActiveAndEnabled && IsInteractable) RaiseClicked();
    }
}
