namespace Kestrine.Game.UI.Scrolling;

/// <summary>The dark below a header, there only while something has passed under it.</summary>
public sealed class UnderHeader : Component
{
    /// <summary>Scrolled so far, it is as dark as it gets.</summary>
    const float Distance = 60;

    [Authored] CanvasGroup group = null!;

    ScrollView? view;

    protected override void OnCreated() => view = Object.GetInParents<ScrollView>(true);

    protected override void OnLateUpdate() =>
        group.Alpha = view && view.Content is { } content && content ? Math.Clamp(content.AnchoredPosition.Y / Distance, 0, 1) : 0;
}
