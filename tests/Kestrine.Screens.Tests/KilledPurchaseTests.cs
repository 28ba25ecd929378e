using System.Diagnostics;
using System.Globalization;
using Kestrine.Game.Server;
using Kestrine.Game.Start;
using Kestrine.Online.Payments;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Shop;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Shell;
using Kestrine.Tests;
using Vantor.Platforms;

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
            using (Buyer buyer = new(folder, peer.Port))
            {
                var before = buyer.AwaitGems();
                // Only now, or it would stop what an earlier one paid for.
                peer.Tell("hold " + step);
                buyer.Buy();
                buyer.AwaitStep(peer.AwaitHeld);
                Assert.Equal(gems == 0 ? before : gems, before);
                gems = before + (isPaid ? GemsInPack : 0);
                if (killsPeer) peer.Kill();
            }
            if (killsPeer) peer.Restart();
            else peer.Tell("hold off");
        }
        // One buys undisturbed, and ends by itself.
        using Buyer last = new(folder, peer.Port);
        Assert.Equal(gems, last.AwaitGems());
        last.Buy();
        last.AwaitEnd();
        Assert.Equal($"{gems + GemsInPack} 0", File.ReadAllText(Path.Combine(folder, Buyer.AfterFile)));
    }
}

/// <summary>A game in a process of its own that buys a pack of gems as soon as it can.</summary>
sealed class Buyer : IDisposable
{
    public const string BeforeFile = "gems-before", AfterFile = "gems-after", GoFile = "go", FolderVariable = "KESTRINE_BUYER", PortVariable = "KESTRINE_BUYER_PEER";

    readonly string folder;
    readonly Process process;

    public Buyer(string folder, int port)
    {
        this.folder = folder;
        foreach (var file in new[] { BeforeFile, GoFile }) File.Delete(Path.Combine(folder, file));
        ProcessStartInfo start = new("dotnet",
            [typeof(Buyer).Assembly.Location, "-class", typeof(BuyerTests).FullName!, "-explicit", "only"])
        {
            UseShellExecute = false, RedirectStandardOutput = true,
        };
        (start.Environment[FolderVariable], start.Environment[PortVariable]) = (folder, port.ToString(CultureInfo.InvariantCulture));
        process = Process.Start(start)!;
        Output = process.StandardOutput.ReadToEndAsync();
    }

    Task<string> Output { get; }

    /// <summary>When it had found whatever an earlier one paid for, and before it bought anything.</summary>
    public int AwaitGems()
    {
        var file = Path.Combine(folder, BeforeFile);
        Eventually.Await(() => File.Exists(file) || process.HasExited, static () => Thread.Sleep(10));
        Assert.True(File.Exists(file), process.HasExited ? Output.Result : "");
        return int.Parse(File.ReadAllText(file), CultureInfo.InvariantCulture);
    }

    public void Buy() => File.WriteAllText(Path.Combine(folder, GoFile), "");

    /// <summary>A game that ended will never come to it.</summary>
    public void AwaitStep(Action comesTo)
    {
        var there = Task.Run(comesTo);
        Eventually.Await(() => there.IsCompleted || process.HasExited, static () => Thread.Sleep(10));
        Assert.True(there.IsCompleted, there.IsCompleted ? "" : Output.Result);
        Assert.Null(there.Exception);
    }

    public void AwaitEnd()
    {
        process.WaitForExit();
        Assert.True(process.ExitCode == 0, process.ExitCode == 0 ? "" : Output.Result);
    }

    public void Dispose()
    {
        process.Kill();
        process.WaitForExit();
        process.Dispose();
    }
}

/// <summary>What <see cref="Buyer"/> starts.</summary>
public sealed class BuyerTests
{
    [Fact(Explicit = true)]
    public void Buys_a_pack_of_gems()
    {
        var folder = Environment.GetEnvironmentVariable(Buyer.FolderVariable);
        Assert.SkipWhen(folder is null, "Only another test starts it");
        using HeadlessPlatform platform = new(1080, 1920, dataFolder: Directory.CreateDirectory(Path.Combine(folder, "game")).FullName);
        Engine.Start(platform);
        Vantor.Graphics.Drawing.IsOn = false;
        GameStart.Services = ServerServices.TryUse("127.0.0.1:" + Environment.GetEnvironmentVariable(Buyer.PortVariable))!;
        DiContainer? begun = null;
        Routine.Start(GameStart.Begin(container => begun = container));
        Until(() => begun != null);
        var session = begun!;
        var (payments, currencies) = (session.Resolve<IPaymentSystem<IAPPurchaseData>>()!, session.Resolve<UserCurrencies>()!);
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        Until(() => payments is { IsReady: true, IsQueryingPurchases: false } && session.Resolve<ContextHolder>()!.FrontendContext);
        Settle();
        // Whoever waits for the file must find it whole.
        File.WriteAllText(Path.Combine(folder, "gems"), currencies.ActualHardCurrencyAmount.ToString(CultureInfo.InvariantCulture));
        File.Move(Path.Combine(folder, "gems"), Path.Combine(folder, Buyer.BeforeFile), true);
        Until(() => File.Exists(Path.Combine(folder, Buyer.GoFile)));

        var menus = session.Resolve<ContextHolder>()!.FrontendContext!.Container;
        var item = session.Resolve<ShopSystem>()!.GetCurrentShopItems().OfType<LegacyShopItem>()
            .First(static item => item.GetTemplate()!.idLabel == "gems-pocket");
        var bought = false;
        menus.Resolve<ShopItemPurchaseHandlerV2>()!.Buy(menus.Resolve<ShopOffers>()!.Describe(item)!, null, _ => bought = true);
        Until(() => bought);
        Settle();
        // Neither the store nor the server has anything left.
        Response<List<PurchasedProduct<IAPPurchaseData>>> left = new();
        payments.QueryPurchases(left);
        Until(() => left.Finished);
        File.WriteAllText(Path.Combine(folder, Buyer.AfterFile), $"{currencies.ActualHardCurrencyAmount} {left.Result!.Count}");
        GameStart.Services.EndSession();
        Engine.Shutdown();

        // What was bought or found has reached the server.
        void Settle()
        {
            var comms = session.Resolve<CommsBootstrap>()!;
            comms.FlushServicesAndComms();
            Until(() => !comms.IsBusy);
        }
    }

    static void Until(Func<bool> condition) => Eventually.Await(condition, static () =>
    {
        Thread.Sleep(1);
        Engine.Frame();
    });
}
