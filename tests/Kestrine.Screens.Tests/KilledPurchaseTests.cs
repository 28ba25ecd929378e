using Kestrine.Game.Start;
using Kestrine.Online.Payments;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Shop;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Shell;
using Kestrine.Tests;

namespace Kestrine.Screens.Tests;

/// <summary>Game and server are processes of their own here, and end wherever it hurts most.</summary>
public sealed class KilledPurchaseTests : IDisposable
{
    const int GemsInPack = 80;

    readonly string folder = Directory.CreateTempSubdirectory("kestrine-killed-").FullName;
    readonly PeerProcess peer;

    public KilledPurchaseTests() => peer = new(Path.Combine(folder, "peer"), withMoney: true);

    public void Dispose()
    {
        peer.Dispose();
        Directory.Delete(folder, true);
    }

    [Theory]
    [InlineData("promising", false)]
    [InlineData("opening", false)]
    [InlineData("opened", false)]
    [InlineData("checking", true)]
    [InlineData("checked", true)]
    [InlineData("giving", true)]
    [InlineData("given", true)]
    public void Whoever_has_paid_has_it_once_after_the_next_start(string step, bool isPaid)
    {
        var gems = 0;
        foreach (var killsPeer in new[] { false, true })
        {
            using (GameToKill buyer = new(folder, peer.Port, typeof(BuyerTests)))
            {
                var before = buyer.AwaitCount();
                // Only now, or it would stop what an earlier one paid for.
                peer.Tell("hold " + step);
                buyer.Go();
                buyer.AwaitStep(peer.AwaitHeld);
                Assert.Equal(gems == 0 ? before : gems, before);
                gems = before + (isPaid ? GemsInPack : 0);
                if (killsPeer) peer.Kill();
            }
            if (killsPeer) peer.Restart();
            else peer.Tell("hold off");
        }
        // One buys undisturbed, and ends by itself.
        using GameToKill last = new(folder, peer.Port, typeof(BuyerTests));
        Assert.Equal(gems, last.AwaitCount());
        last.Go();
        last.AwaitEnd();
        Assert.Equal($"{gems + GemsInPack} 0", File.ReadAllText(Path.Combine(folder, BuyerTests.AfterFile)));
    }
}

/// <summary>What it starts as a game of its own.</summary>
public sealed class BuyerTests
{
    public const string AfterFile = "gems-after";

    [Fact(Explicit = true)]
    public void Buys_a_pack_of_gems() => GameToKill.Run((session, game) =>
    {
        var (payments, currencies) = (session.Resolve<IPaymentSystem<IAPPurchaseData>>()!, session.Resolve<UserCurrencies>()!);
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        GameToKill.Until(() => payments is { IsReady: true, IsQueryingPurchases: false } && session.Resolve<ContextHolder>()!.FrontendContext);
        Settle();
        game.TellAndWait(currencies.ActualHardCurrencyAmount);

        var menus = session.Resolve<ContextHolder>()!.FrontendContext!.Container;
        var item = session.Resolve<ShopSystem>()!.GetCurrentShopItems().OfType<LegacyShopItem>()
            .First(static item => item.GetTemplate()!.idLabel == "gems-pocket");
        var bought = false;
        menus.Resolve<ShopItemPurchaseHandlerV2>()!.Buy(menus.Resolve<ShopOffers>()!.Describe(item)!, null, _ => bought = true);
        GameToKill.Until(() => bought);
        Settle();
        // Neither the store nor the server has anything left.
        Response<List<PurchasedProduct<IAPPurchaseData>>> left = new();
        payments.QueryPurchases(left);
        GameToKill.Until(() => left.Finished);
        File.WriteAllText(Path.Combine(game.Folder, AfterFile), $"{currencies.ActualHardCurrencyAmount} {left.Result!.Count}");

        // What was bought or found has reached the server.
        void Settle()
        {
            var comms = session.Resolve<CommsBootstrap>()!;
            comms.FlushServicesAndComms();
            GameToKill.Until(() => !comms.IsBusy);
        }
    });
}
