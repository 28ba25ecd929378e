using Kestrine.Game.Tutorials;
using System.Collections;

namespace Kestrine.Screens.Shop;

sealed class ScrollToShopItemActionRunner(
    UIContainer uiContainer, ShopSystem shopSystem, EventBus eventBus) : BaseActionRunner<ScrollToShopItemAction>
{
    /// <summary>How many seconds to wait for the shop. It may still be opening, or the player may already have left it.</summary>
    const double Patience = 3;

    protected override IEnumerator? RunAction(ScrollToShopItemAction action, ActionRequest request)
    {
        var wanted = shopSystem.GetCurrentShopItems()
            .Find(item => item.GetTemplate()?.idLabel.Contains(action.itemNameBeginsWith, StringComparison.Ordinal) == true)?.UniqueShopId;
        if (wanted == null || uiContainer.GetScreen<ShopScreen>() is not { } shop || !shop) yield break;
        using var locked = eventBus.LockInteraction("ScrollToShopItemActionRunner");
        yield return Routine.WaitUntil(() => !shop || shop.State == ScreenState.Active, Patience);
        if (shop && shop.State == ScreenState.Active) yield return shop.ScrollToItem(item => item.UniqueShopId == wanted);
    }
}
