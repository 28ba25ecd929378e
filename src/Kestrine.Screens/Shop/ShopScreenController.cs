using System.Collections;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Shop;

/// <summary>The shop's tab.</summary>
public sealed class ShopScreenController : IMenuTab
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly ShopScreenRoosters shopScreenRoosters = null!;

    ShopScreen? screen;

    public MainMenuModel.Tab Tab => MainMenuModel.Tab.Shop;
    public MainMenuState State => MainMenuState.Shop;
    public bool Active { get; private set; }

    public IEnumerator ShowCoroutine()
    {
        Active = true;
        shopScreenRoosters.VisitedShopTab();
        yield return screenManager.GetScreen<ShopScreen>(loaded => screen = loaded);
        eventBus.Fire(new SetMainMenuVisibilityEvent(true));
        eventBus.Fire(new SetProfileElementVisibility(false));
        eventBus.Fire(new SetMainMenuBackgroundEvent(MainMenuBackgroundMode.Default));
        while (screen && screen.State == ScreenState.TransitioningOut) yield return null;
        if (!screen || !Active) yield break;
        screen.Enter(() =>
        {
            if (!Active && screen.CanClose()) screen.Close();
        });
    }

    public void Shutdown()
    {
        Active = false;
        if (screen && screen.CanClose()) screen.Close();
    }
}
