/*
 * Turns one unlock record into a badge or a star count, and a line of text; without a record, both
 * containers are hidden and the text is cleared.
 */
using Kestrine.Game.Widgets;

namespace Kestrine.Screens.Boxes;

/// <summary>
/// Says where something becomes available on the star road: at the venue with this badge or, without a badge, at a number of stars.
/// </summary>
public sealed class CaseUnlockDetailsElement : UIElement
{
    [Authored] TamberText? unlocksAtText = null;
    [Authored] string unlocksAtLoc = "case-unlock-details";
    [Authored] BadgeElement? unlocksAtBadge = null;
    [Authored] SceneObject? unlocksAtBadgeContainer = null, unlocksAtStarsContainer = null;
    [Authored] TamberText? unlocksAtStars = null;

    public void Setup(VenueUnlockInfo? unlockData)
    {
        var venue = unlockData?.Venue;
        // Stays null without a badge widget, so the stars are shown even for a venue that has a
        // badge.
        var badge = unlocksAtBadge ? unlockData?.Venue?.badge : null;
        if (unlocksAtBadge)
        {
            unlocksAtBadge.Object.Active = badge != null;
            if (badge != null) unlocksAtBadge.Setup(badge);
        }
        if (unlocksAtBadgeContainer) unlocksAtBadgeContainer.Active = badge != null;
        if (unlocksAtStarsContainer) unlocksAtStarsContainer.Active = unlockData != null && badge == null && unlocksAtStars;
        if (unlocksAtStars) unlocksAtStars.SetLoc(unlockData?.StarsRequired ?? 0);
        if (!unlocksAtText) return;
        // The text tests the venue's own badge, so it gives the badge's number even where no badge
        // can be drawn, and the venue's name otherwise.
        if (venue == null) unlocksAtText.ClearLoc();
        else if (venue.badge is { } number) unlocksAtText.SetLoc(Translate().Bind("venue", number.BadgeNumber));
        else unlocksAtText.SetLoc(Translate().Bind("venue", venue.nameLoc));
    }

    TamberLangTranslator Translate() => TamberLang.GetTranslator(unlocksAtLoc);
}
