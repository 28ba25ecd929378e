/*
 * Shows a venue's badge by switching its parts on or off, then filling in the number and colours.
 * Setup can run repeatedly on one element, as it sets each part anew.
 */
namespace Kestrine.Game.Widgets;

/// <summary>Which parts of a badge are shown.</summary>
public enum BadgePart { MainRing, SecondRing, SpeakerBase, Rank, InnerTop, InnerLeft, InnerRight, InnerBottom, Outer }

public sealed class BadgeElementVisualState : TypedFlowMultiToggle<BadgePart>;

/// <summary>A venue's badge: its number within rings and corners, which the configuration chooses and colours.</summary>
public sealed class BadgeElement : UIElement
{
    [Authored] TamberText? badgeNumberLabel = null;
    [Authored] Graphic? badgeTint = null;
    [Authored] Graphic[] badgeTints1 = [];
    [Authored] Graphic[] badgeTints2 = [];
    [Authored] BadgeElementVisualState? visualsState = null;

    public void Setup(BadgeTemplate badge)
    {
        // A number of 0 or less means there is no badge to show.
        var isNumbered = badge.BadgeNumber >= 1;
        if (visualsState)
        {
            visualsState.Setup();
            // Hidden parts are written too, so that none stay on from an earlier badge.
            foreach (var part in Enum.GetValues<BadgePart>()) visualsState[part] = isNumbered && Has(badge, part);
        }
        // The label and colours keep their old values here; only the parts have been switched off.
        if (!isNumbered) return;
        if (badgeNumberLabel) badgeNumberLabel.SetLoc(badge.BadgeNumber);
        if (badgeTint) badgeTint.Color = string.IsNullOrEmpty(badge.TintColor) ? Color.White : badge.TintColor.ToColor();
        var colours = badge.ColourScheme;
        // Without a colour scheme both groups turn white, which also clears an earlier badge's
        // tints.
        foreach (var graphic in badgeTints1) graphic.TrySetColor(colours is null ? Color.White : ColourUtils.ToColour(colours.tint1));
        foreach (var graphic in badgeTints2) graphic.TrySetColor(colours is null ? Color.White : ColourUtils.ToColour(colours.tint2));
    }

    /// <summary>
    /// Only corners and the outer part depend on the layout, and are hidden without one. The rings,
    /// speaker base and rank fall to the default and show.
    /// </summary>
    static bool Has(BadgeTemplate badge, BadgePart part) => part switch
    {
        BadgePart.InnerTop => badge.VisualLayout?.innerTop ?? false,
        BadgePart.InnerLeft => badge.VisualLayout?.innerLeft ?? false,
        BadgePart.InnerRight => badge.VisualLayout?.innerRight ?? false,
        BadgePart.InnerBottom => badge.VisualLayout?.innerBottom ?? false,
        BadgePart.Outer => badge.VisualLayout?.outer ?? false,
        _ => true,
    };
}
