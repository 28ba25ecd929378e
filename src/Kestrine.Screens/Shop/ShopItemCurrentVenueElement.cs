using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Shop;

/// <summary>Shows the player's current venue beside an offer, since a box draws from the songs of all venues up to that one.</summary>
public sealed class ShopItemCurrentVenueElement : UIElement
{
    [Inject] readonly UserStarMilestones userStarMilestones = null!;

    [Authored] VenueElement? badgeElement = null;
    [Authored] TamberText? destText = null;
    /// <summary>A text with places for [rankName] and [rankNum], the number of its badge.</summary>
    [Authored] string descTextLocId = "shopitem-gachabox-totalsongpulls";
    /// <summary>
    /// Whether to hide the element unless the offer has a box whose songs are unknown. For templates that show all kinds of offers.
    /// </summary>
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
