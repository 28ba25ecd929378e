using Kestrine.Game.Commands;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Execution;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Player;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Shop;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Rules.Seasons;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Shop;

namespace Kestrine.Screens.Tests;

/// <summary>A new player in the shop, without a window.</summary>
public abstract class ShopTest : MenusTest
{
    protected ShopTest()
    {
        // Normally, this offer only appears later in the game.
        Config.GameConfig.ShopItems.First(static item => item.idLabel == "daily-cards").ShowRequirements = null;
        Session<IMorvicClient>().Execute(new ShopSystemRefresh_MorvicAudit(Config.GameConfig.Root));
        Open(MainMenuModel.Tab.Shop);
    }

    protected int Gems => Session<UserCurrencies>().ActualHardCurrencyAmount;
    protected static CurrencyDefinition GemCurrency => Config.GameConfig.CommonCurrencies.HardCurrency!;
    protected int ShownGems => Find<CurrencyHUD>().GetFirstTotalizerElement(GemCurrency)!.Value;
    protected IReadOnlyList<ShopItemElement> Offers => Find<ShopScreen>().Content.Elements;
    protected ShopItemElement Offer(string label) => Offers.FirstOrDefault(element => IsCalled(element.Offer!, label)) is { } offer
        ? offer : throw new InvalidOperationException($"The shop has no {label} today. This test can take any offer like it.");
    protected ShopItemElement Offer<T>() where T : IShopItem => Offers.First(element => element.Offer!.Item is T);

    protected static bool IsCalled(ShopOffer offer, string name) =>
        name == offer.Item.GetType().Name || name == offer.Item switch
        {
            LegacyShopItem item => item.GetTemplate()!.idLabel,
            LiveOpsBundleShopItem bundle => bundle.Template.idLabel,
            _ => null,
        };

    protected void Open(MainMenuModel.Tab tab)
    {
        Routine.Start(Menus<MainMenuController>().StartFlow(tab));
        if (tab == MainMenuModel.Tab.Shop) Until(() => IsOpen<ShopScreen>() && Offers.Count > 0);
        else Until(IsOpen<PlaySongScreen>);
    }

    protected void SetGems(int amount) => Set(GemCurrency, amount);
    protected void SetStars(int amount) => Set(Config.GameConfig.CommonCurrencies.StarsCurrency, amount);

    /// <summary>Gives the player a name, and uses up the free name change that every player starts with.</summary>
    protected void TakeName()
    {
        Session<IMorvicClient>().Request(new RenamePlayerName_MorvicRpcReq(Config.GameConfig.Root) { name = "Ada" }, null);
        Set(Config.GameConfig.ShopSettings.PlayerNameChangeSettings!.currency, 0);
    }

    /// <summary>Turns the player into an experienced one, and skips days until the shop has the offer with this name.</summary>
    protected ShopItemElement WaitFor(string name)
    {
        var (client, events) = (Session<IMorvicClient>(), Session<UserLiveOpsEvents>());
        ClimbTo("theatre");
        client.Execute(new UpdateLikedBeatmaps_MorvicAudit(
            Config.GameConfig.Root) { toAdd = [.. Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().Take(5)] });
        TakeName();
        Session<UserFtueFlags>().SetFlag(Config.GameConfig.LiveOpsLeaderboardEventSettings.ftureFirstFreeSongGivenFlag);
        for (var day = 0; day < 60; day++)
        {
            // Begins the next season if the last one is over, since showdowns only run during a season.
            if (Session<UserSeasons>().ShouldChangeSeasonNow()) client.Execute(new Season_UpdateSeason_MorvicAudit(Config.GameConfig.Root));
            foreach (var over in events.ActiveEvents.Where(running => running.CanEndEventNow()).ToList())
                client.Execute(new LiveOpsEvent_End_MorvicAudit(Config.GameConfig.Root) { eventToEnd = over.BaseTemplate });
            foreach (var run in Session<LiveOpsEventSchedules>().CalculateGamesAtTime(Session<KestrineTime>().Timestamp)
                .Where(run => events.Find(run.Game) == null).ToList())
                client.Execute(new LiveOpsEvent_Start_MorvicAudit(Config.GameConfig.Root) { eventToStart = run.Game });
            client.Execute(new ShopSystemRefresh_MorvicAudit(Config.GameConfig.Root));
            Menus<Signal<ShopContentsRequiresRefreshEvent>>().Dispatch(default);
            Frames(5);
            Until(() => Find<ShopScreen>().Content.IsFinishedInitialising);
            if (Offers.FirstOrDefault(element => IsCalled(element.Offer!, name)
                && element.Offer is { IsSoldOut: false, IsFree: false }) is { } offer) return offer;
            SkipTime(TimeSpan.FromDays(1));
        }
        throw new InvalidOperationException($"No {name} in sixty days. This test can take any offer like it.");
    }
}
