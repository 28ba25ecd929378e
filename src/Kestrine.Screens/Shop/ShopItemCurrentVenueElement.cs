using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Shop;

/// <summary>A box draws from the songs of all venues that the player has reached: this says how far that is.</summary>
public sealed class ShopItemCurrentVenueElement : UIElement
{
    [Inject] readonly UserStarMilestones userStarMilestones = null!;

    [Authored] VenueElement? badgeElement = null;
    [Authored] TamberText? destText = null;
    /// <summary>A text with places for [rankName] and [rankNum], the number of its badge.</summary>
    [Authored] string descTextLocId = "shopitem-gachabox-totalsongpulls";
    /// <summary>For a template that shows all kinds of offers: it goes without such a box, or where its songs are known.</summary>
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
