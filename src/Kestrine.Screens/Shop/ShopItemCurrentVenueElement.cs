using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Shop;

/// <summary>A box draws from the songs of all venues that the player has reached: this says how far that is.</summary>
public sealed class ShopItemCurrentVenueElement : UIElement
{
    [Inject] readonly UserStarMilestones userStarMilestones = null!;

    [Authored] VenueElement badgeElement = null!;
    [Authored] TamberText destText = null!;
    /// <summary>A text with places for [rankName] and [rankNum], the number of its badge.</summary>
    [Authored] string descTextLocId = "shopitem-gachabox-totalsongpulls";

    public void Setup(ShopOffer offer)
    {
        // Where the songs are known already, that says more.
        var isSurprise = offer.Songs.Count == 0 && offer.Rewards.OfType<GachaBoxRewardTemplate>()
            .Any(static reward => reward.GachaBox is { BeatmapPicker: not null } box && !box.TestIsWishlistBox());
        var venue = isSurprise ? userStarMilestones.CurrentVenue : null;
        Object.Active = venue != null;
        badgeElement.Setup(venue);
        if (venue != null) destText.SetLoc(TamberLang.GetTranslator(descTextLocId).Bind("rankName", venue.nameLoc)
            .Bind("rankNum", venue.badge?.BadgeNumber ?? 0));
    }
}
