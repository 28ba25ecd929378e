namespace Kestrine.Game.UI.Controls;

/// <summary>Turns what fingers do into three notices: entered, left, tapped. A plain tap gives all of them, in that order.</summary>
public sealed class UIInteractionComponent : Component, IPointerDown, IPointerUp, IPointerEnter, IPointerExit, IPointerClick
{
    [Inject(Optional = true)] readonly EventDispatcher? eventSystem = null;

    [Authored] bool interactable = true;

    Action? tappedEvent, enterEvent;
    Action<bool>? exitEvent;
    bool pointerDown, pointerEntered;

    public bool Interactable { get => interactable; set => interactable = value; }

    public void AddTapListener(Action listener) => tappedEvent += listener;
    public void AddEnterListener(Action listener) => enterEvent += listener;
    /// <summary>The listener hears whether letting go here still counts as a tap.</summary>
    public void AddExitListener(Action<bool> listener) => exitEvent += listener;

    public void OnPointerDown(PointerEvent e)
    {
        pointerDown = pointerEntered = true;
        if (interactable)
            enterEvent?.Invoke();
    }

    public void OnPointerEnter(PointerEvent e)
    {
        // A finger that comes down enters first; its press is told by OnPointerDown.
        if (pointerEntered) return;
        pointerEntered = true;
        if (interactable && pointerDown)
            enterEvent?.Invoke();
    }

    public void OnPointerExit(PointerEvent e)
    {
        if (!pointerEntered) return;
        pointerEntered = false;
        if (interactable && pointerDown)
            exitEvent?.Invoke(false);
    }

    public void OnPointerUp(PointerEvent e)
    {
        if (interactable && pointerEntered && pointerDown)
            exitEvent?.Invoke(e.Eligible && !e.IsDragging);
        pointerDown = pointerEntered = false;
    }

    public void OnPointerClick(PointerEvent e)
    {
        if (interactable && (!eventSystem || eventSystem.Enabled))
            tappedEvent?.Invoke();
    }
}
