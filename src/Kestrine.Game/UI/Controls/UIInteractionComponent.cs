namespace Kestrine.Game.UI.Controls;

/// <summary>Converts touches into three events: enter, exit and tap. A simple tap raises all of them, in this order.</summary>
public sealed class UIInteractionComponent : Component, IPointerDown, IPointerUp, IPointerEnter, IPointerExit, IPointerClick
{
    [Inject(Optional = true)] readonly EventDispatcher? eventSystem = null;

    [Authored] bool interactable = true;
    [Authored] public bool IsExit { get; private set; }
    public bool IsPrice => Object.Get<PriceTint>() is { IsFree: false };
    public bool MustBeSeen => IUnsolicitedOffer.IsPrice(Object) && !IUnsolicitedOffer.HearsEveryPressOn(Object);

    Action? tappedEvent, enterEvent;
    Action<bool>? exitEvent;
    /// <summary>
    /// Ids of the fingers that touch the control. Listeners are only told when the first one comes and the last one leaves.
    /// </summary>
    readonly List<int> fingers = [];

    public bool Interactable { get => interactable; set => interactable = value; }

    public void AddTapListener(Action listener) => tappedEvent += listener;
    public void AddEnterListener(Action listener) => enterEvent += listener;
    /// <summary>
    /// Adds a listener for when the last finger leaves. Its argument is true if the finger was lifted in a tap, and false if it slid away.
    /// </summary>
    public void AddExitListener(Action<bool> listener) => exitEvent += listener;

    public void OnPointerDown(PointerEvent e) => Come(e);

    public void OnPointerEnter(PointerEvent e)
    {
        // Handles a finger that slides back onto the control. A finger that touches down on the control also enters it, but is handled by
        // OnPointerDown.
        if (e.Pressed == Object) Come(e);
    }

    public void OnPointerExit(PointerEvent e) => Go(e, isTap: false);

    public void OnPointerUp(PointerEvent e) => Go(e, interactable && e.Eligible && !e.IsDragging);

    void Come(PointerEvent e)
    {
        if (!interactable || fingers.Contains(e.Id)) return;
        fingers.Add(e.Id);
        if (fingers.Count == 1)
            enterEvent?.Invoke();
    }

    /// <summary>Handles a finger that was lifted or has slid away, even if the control isn't interactable any more.</summary>
    void Go(PointerEvent e, bool isTap)
    {
        if (fingers.Remove(e.Id) && fingers.Count == 0)
            exitEvent?.Invoke(isTap);
    }

    protected override void OnDisabled()
    {
        if (fingers.Count == 0) return;
        fingers.Clear();
        exitEvent?.Invoke(false);
    }

    public void OnPointerClick(PointerEvent e) => Tap();

    public void Tap()
    {
        if (interactable && (!eventSystem || eventSystem.Enabled))
            tappedEvent?.Invoke();
    }
}
