using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Shop;

/// <summary>Controls the shop's tab.</summary>
public sealed class ShopScreenController(
    ShopScreenRoosters shopScreenRoosters, MainMenuController mainMenuController) : ScreenTab<ShopScreen>
{
    IShopItem? shopItemToFocusOn;

    public override MainMenuModel.Tab Tab => MainMenuModel.Tab.Shop;
    public override MainMenuState State => MainMenuState.Shop;
    protected override string LogChannel => "EventsFlow";

    /// <summary>Opens the shop and scrolls to an offer.</summary>
    public void Show(IShopItem item)
    {
        shopItemToFocusOn = item;
        if (!Active) mainMenuController.Open(Tab);
        else if (Screen) FocusOnItem(Screen);
    }

    protected override void OnEnter(ShopScreen screen)
    {
        shopScreenRoosters.VisitedShopTab();
        shopItemToFocusOn ??= shopScreenRoosters.FindHiddenGift();
        FocusOnItem(screen);
    }

    /// <summary>Marks new items of the configured shop as seen, including those that have appeared while the shop was open.</summary>
    protected override void OnLeave() => shopScreenRoosters.VisitedShopTab();

    void FocusOnItem(ShopScreen screen)
    {
        if (shopItemToFocusOn is { } item) screen.FocusOn(item);
        shopItemToFocusOn = null;
    }
}
