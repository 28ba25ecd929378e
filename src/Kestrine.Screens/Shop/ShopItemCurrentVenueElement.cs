using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Shop;

/// <summary>Shows the player's current venue next to an offer, since a box gives songs from all venues up to the current one.</summary>
public sealed class ShopItemCurrentVenueElement : UIElement
{
    [Inject] readonly UserStarMilestones userStarMilestones = null!;

    [Authored] VenueElement? badgeElement = null;
    [Authored] TamberText? destText = null;
    /// <summary>The id of a text with the placeholders "rankName" and "rankNum" (the number on the venue's badge).</summary>
    [Authored] string descTextLocId = "shopitem-gachabox-totalsongpulls";
    /// <summary>Whether the element is visible only for offers that have a box with unknown songs.</summary>
    [Authored] bool onlyForSurprises = false;

    public void Setup(ShopOffer offer)
    {
        var isSurprise = offer.Songs.Count == 0 && offer.Rewards.OfType<GachaBoxRewardTemplate>()
            .Any(static reward => reward.GachaBox is { BeatmapPicker: not null } box && !box.TestIsWishlistBox());
        var venue = isSurprise || !onlyForSurprises ? userStarMilestones.CurrentVenue : null;
        Object.Active = venue != null;
        if (badgeElement) badgeElement.Setup(venue);
        if (venue != null) UIUtils.TrySetLoc(destText, TamberLang.GetTranslator(descTextLocId).Bind("rankName", venue.nameLoc)
            .Bind("rankNum", venue.badge?.BadgeNumber ?? 0));
    }
}
