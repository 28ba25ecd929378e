using Kestrine.Game.Start;
using Kestrine.Online.Payments;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Shop;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Shell;

namespace Kestrine.Screens.Tests;

/// <summary>Purchases during which the game is killed at the worst moments, with or without the server.</summary>
public sealed class KilledPurchaseTests() : KilledGameTest(withMoney: true)
{
    const int GemsInPack = 80;

    [Theory]
    [InlineData("promising", false)]
    [InlineData("opening", false)]
    [InlineData("opened", false)]
    [InlineData("checking", true)]
    [InlineData("checked", true)]
    [InlineData("giving", true)]
    [InlineData("given", true)]
    public void A_purchase_is_given_exactly_once_after_a_crash_if_it_was_paid(string step, bool isPaid)
    {
        var gems = KillGameAt(step, typeof(BuyGemsScript)) + (isPaid ? GemsInPack : 0);
        ContinueTwice(() => AssertHas(gems));
    }

    /// <summary>
    /// Checks the player's gems at the start of the next game. Another purchase must then succeed, and no purchase may remain undelivered.
    /// </summary>
    void AssertHas(int gems) => Play(session =>
    {
        var left = BuyGemsScript.Buy(session, before => Assert.Equal(gems, before));
        Assert.Equal((gems + GemsInPack, 0), (session.Resolve<UserCurrencies>()!.ActualHardCurrencyAmount, left));
    });
}

/// <summary>The script that <see cref="KilledPurchaseTests"/> runs in a process of its own.</summary>
public sealed class BuyGemsScript
{
    [Fact(Explicit = true)]
    public void The_game_buys_gems_and_may_be_killed() => GameToKill.Run(static (session, game) => Buy(session, game.TellAndWait));

    /// <param name="onBegun">Receives the number of gems before the purchase.</param>
    /// <returns>How many purchases the store or the server still has to deliver.</returns>
    public static int Buy(DiContainer session, Action<int> onBegun)
    {
        var (payments, currencies) = (session.Resolve<IPaymentSystem<IAPPurchaseData>>()!, session.Resolve<UserCurrencies>()!);
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        GameToKill.Until(() =>
            payments is { IsReady: true, IsQueryingPurchases: false } && session.Resolve<ContextHolder>()!.FrontendContext);
        Settle();
        onBegun(currencies.ActualHardCurrencyAmount);

        var menus = session.Resolve<ContextHolder>()!.FrontendContext!.Container;
        var item = session.Resolve<ShopSystem>()!.GetCurrentShopItems().OfType<LegacyShopItem>()
            .First(static item => item.GetTemplate()!.idLabel == "gems-pocket");
        var bought = false;
        menus.Resolve<ShopItemPurchaseHandlerV2>()!.Buy(menus.Resolve<ShopOffers>()!.Describe(item)!, null, _ => bought = true);
        GameToKill.Until(() => bought);
        Settle();
        Response<List<PurchasedProduct<IAPPurchaseData>>> left = new();
        payments.QueryPurchases(left);
        GameToKill.Until(() => left.Finished);
        return left.Result!.Count;

        // Sends everything that wasn't sent to the server yet, and waits until that is done.
        void Settle()
        {
            var comms = session.Resolve<CommsBootstrap>()!;
            comms.FlushServicesAndComms();
            GameToKill.Until(() => !comms.IsBusy);
        }
    }
}
