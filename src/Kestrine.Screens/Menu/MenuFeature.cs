/*
 * Registers the menu's model, controller, signal and visibility command with the container, and
 * adds three screens: the background in the bottom layer, the currencies and the menu bar in the
 * top one.
 */
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Menu;

[assembly: Feature<MenuFeature>]

namespace Kestrine.Screens.Menu;

/// <summary>The menu bar, the currencies above it, and the light behind all menus.</summary>
public sealed class MenuFeature : Feature
{
    public override void BindFrontend(DiVantorContainer container)
    {
        container.BindSignal<MainScreenEvent>();
        container.Bind<FlyingCurrencies>();
        container.Bind<MainMenuModel>();
        container.Bind<MainMenuController>();
        container.Bind<SetMainMenuVisibilityCommand>();
    }

    /// <summary>
    /// A play has no menu bar, so this binds nothing but the flying currencies, and those lazily.
    /// </summary>
    public override void BindPlay(DiVantorContainer container) => container.Bind<FlyingCurrencies>().Lazy();

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        screens.Add<FrontendBackgroundScreen>(templates.FrontendBackgroundScreen, ScreenLayer.Bottom, 0);
        screens.Add<CurrencyHUD>(Config.GameConfig.UIConfig.MiscUI.CurrencyHUD, ScreenLayer.Top, 2);
        screens.Add<MainMenu>(templates.MainMenu, ScreenLayer.Top, 10);
    }
}
