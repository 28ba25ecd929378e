using Kestrine.Screens.Menu;
using Kestrine.Screens.Shop;
using Kestrine.Game.Start;

namespace Gallery.Scenes;

/// <summary>The shop, for a player who has saved some gems.</summary>
public class Shop : Home
{
    DiContainer session = null!;

    protected DiContainer Menus => session.Resolve<ContextHolder>()!.FrontendContext!.Container;
    protected ShopScreen Screen => AppContext.Instance.Container.Resolve<GameCanvas>()!.TopLayer.Object.GetInChildren<ShopScreen>()!;

    public override float Duration => 1.4f;

    protected override void Prepare(DiContainer session) => this.session = session;

    public override void Build()
    {
        base.Build();
        Menus.Resolve<ICoroutineRunner>()!.StartCoroutine(Menus.Resolve<MainMenuController>()!.StartFlow(MainMenuModel.Tab.Shop));
    }
}

/// <summary>The page of the shop, from top to bottom.</summary>
public sealed class ShopPage : Shop
{
    public override float Duration => 4;

    public override void Update(float time)
    {
        if (time > 0.8f) Screen.Object.GetInChildren<ScrollView>()!.NormalizedPosition = new(0, 1 - (time - 0.8f) / 3.2f);
    }
}
