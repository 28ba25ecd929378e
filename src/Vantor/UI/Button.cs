namespace Vantor.UI;

public class Button : Control, IPointerClick, ISubmit
{
    public event Action? Clicked;

    public virtual void OnPointerClick(PointerEvent e) => Click();
    public virtual void OnSubmit() => Click();

    void Click()
    {
        if (IsActiveAndEnabled && IsInteractable) Clicked?.Invoke();
    }
}
