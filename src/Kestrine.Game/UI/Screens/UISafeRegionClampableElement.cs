using Quillon.UI;

namespace Kestrine.Game.UI.Screens;

/// <summary>Extends an element from the safe region to the edges of the screen, for backgrounds.</summary>
public sealed class UISafeRegionClampableElement : Component, IUIScreenConfigComponent
{
    [Inject(Optional = true)] readonly GameCanvas? gameCanvas = null;

    [Authored] public bool ClampToTop, ClampToLeft, ClampToRight, ClampToBottom;

    Vector2 originalOffsetMin, originalOffsetMax;

    protected override void OnCreated()
    {
        if (!Object.Rect)
        {
            Enabled = false;
            return;
        }
        originalOffsetMin = Rect.OffsetMin;
        originalOffsetMax = Rect.OffsetMax;
    }

    protected override void OnEnabled() => ApplySafeRegion();
    // Repeated here, since the element may have been injected after it was enabled.
    protected override void OnStarted() => ApplySafeRegion();

    public void ApplySafeRegion()
    {
        if (gameCanvas)
            ApplyScreenConfig(gameCanvas.CurrentScreenConfig);
    }

    public void ApplyScreenConfig(QLUIScreenConfig? config)
    {
        if (config is null || !Object.Rect) return;
        var inset = config.Offset;
        Rect.OffsetMax = originalOffsetMax + new Vector2(ClampToRight ? inset.right : 0, ClampToTop ? inset.top : 0);
        Rect.OffsetMin = originalOffsetMin - new Vector2(ClampToLeft ? inset.left : 0, ClampToBottom ? inset.bottom : 0);
    }
}
