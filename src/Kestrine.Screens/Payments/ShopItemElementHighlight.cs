namespace Kestrine.Screens.Payments;

/// <summary>Highlights one offer among others.</summary>
public sealed class ShopItemElementHighlight : Component
{
    [Authored] SceneObject[] Highlights = [];
    [Authored] bool StartHighlighted = false;

    protected override void OnCreated() => SetHighlighted(StartHighlighted);

    public void SetHighlighted(bool on)
    {
        // Kept for a hidden element, whose OnCreated runs only when it first appears.
        StartHighlighted = on;
        GameObjectUtils.SetAllActive(on, Highlights);
    }
}
