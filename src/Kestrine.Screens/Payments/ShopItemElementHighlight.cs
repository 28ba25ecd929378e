namespace Kestrine.Screens.Payments;

/// <summary>What lets one offer stand out among others.</summary>
public sealed class ShopItemElementHighlight : Component
{
    [Authored] SceneObject[] Highlights = [];
    [Authored] bool StartHighlighted = false;

    protected override void OnCreated() => SetHighlighted(StartHighlighted);

    public void SetHighlighted(bool on)
    {
        // One that is told while it is still hidden keeps that when it first appears.
        StartHighlighted = on;
        GameObjectUtils.SetAllActive(on, Highlights);
    }
}
