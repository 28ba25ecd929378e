using Kestrine.Game.Start;
using Kestrine.Screens.Payments;
using Kestrine.Tests;

namespace Gallery.Scenes;

/// <summary>
/// The dialog for a player who lacks a hundred gems. It offers the store's packs, and highlights the smallest sufficient one.
/// </summary>
public sealed class GemsForMoney : Shop
{
    readonly PaymentsDouble payments = new();

    public GemsForMoney() => At(1, () => Request<BuyGemsFrontendDialog>(dialog => dialog.Setup(100, IAPTrafficSource.Shop)));

    public override float Duration => 2.4f;

    public override void Clean() => payments.Dispose();

    void Request<T>(Action<T> setUp) where T : UIDialog =>
        Session<ContextHolder>().FrontendContext!.Container.Resolve<ScreenManager>()!.RequestDialog(setUp);
}
