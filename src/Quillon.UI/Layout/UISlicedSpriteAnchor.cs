namespace Quillon.UI.Layout;

/// <summary>Keeps its object at the top, middle or bottom of a sprite in the scene, even if the sprite's height changes.</summary>
public sealed class UISlicedSpriteAnchor : Component
{
    public enum VerticalAnchor { None, Top, Middle, Bottom }

    [Authored] SpriteRenderer? spriteToAnchorTo = null;
    [Authored] VerticalAnchor verticalAnchor = VerticalAnchor.None;

    protected override void OnEnabled() => OnUpdate();

    protected override void OnUpdate()
    {
        if (!spriteToAnchorTo || verticalAnchor == VerticalAnchor.None) return;
        var half = (spriteToAnchorTo.Size.Y > 0 || !spriteToAnchorTo.Sprite
            ? spriteToAnchorTo.Size.Y : spriteToAnchorTo.Sprite.Area.Height / spriteToAnchorTo.Sprite.PixelsPerUnit) / 2;
        Object.SetLocalY(verticalAnchor switch { VerticalAnchor.Top => half, VerticalAnchor.Bottom => -half, _ => 0 });
    }
}
