namespace Kestrine.Screens.Payments;

/// <summary>Shows or hides the highlight of an offer.</summary>
public sealed class ShopItemElementHighlight : Component
{
    [Authored] SceneObject[] Highlights = [];
    [Authored] bool StartHighlighted = false;

    protected override void OnCreated() => SetHighlighted(StartHighlighted);

    public void SetHighlighted(bool on)
    {
        // Remembered for hidden elements: their OnCreated runs only when they first appear, and applies this value.
        StartHighlighted = on;
        GameObjectUtils.SetAllActive(on, Highlights);
    }
}
