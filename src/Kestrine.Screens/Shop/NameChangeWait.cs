using Kestrine.Game.Widgets.Countdowns;

namespace Kestrine.Screens.Shop;

/// <summary>
/// Handles the offer of a name change. If the player has to wait before they can change their name again, tells them how long, instead of
/// showing the offer's details.
/// </summary>
sealed class NameChangeWait(PlayerNameChangeSystem playerNameChangeSystem, Signal<ShowPopupWithButtonsEvent> popupSignal) : IOfferDialog
{
    public bool TryOpen(IShopItem item)
    {
        if (item is not PlayerNameChangeShopItem || !playerNameChangeSystem.IsPlayerNameChangeInCooldown()) return false;
        popupSignal.Dispatch(new()
        {
            TitleLoc = TamberLang.GetTranslator("shop-new-name"),
            DescriptionLoc = TamberLang.GetTranslator("player-name-change-wait").Bind("time", TimeElement.GenerateTextForTimeSpan(
                playerNameChangeSystem.GetTimeSpanUntilNextNameChangeAvailable()).ToString()),
            ButtonALoc = TamberLang.GetTranslator("got-it"),
        });
        return true;
    }
}
