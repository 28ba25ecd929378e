using Kestrine.Game.Widgets.Countdowns;

namespace Kestrine.Screens.Shop;

/// <summary>Tells the player how long they have to wait for their next change of name, instead of showing the offer's details.</summary>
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
