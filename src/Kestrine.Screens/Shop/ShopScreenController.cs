using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Shop;

/// <summary>The shop's tab.</summary>
public sealed class ShopScreenController(ShopScreenRoosters shopScreenRoosters) : ScreenTab<ShopScreen>
{
    public override MainMenuModel.Tab Tab => MainMenuModel.Tab.Shop;
    public override MainMenuState State => MainMenuState.Shop;

    protected override void OnEnter(ShopScreen screen) => shopScreenRoosters.VisitedShopTab();
}
