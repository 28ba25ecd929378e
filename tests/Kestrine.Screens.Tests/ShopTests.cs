using System.Diagnostics;
using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Game.Start;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Model.Commands;
using Kestrine.Rules.Cosmetics;
using Kestrine.Rules.Execution;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Shop;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.PlayerName;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Shell;
using Kestrine.Screens.Shop;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Screens.Tests;

/// <summary>The shipped game's shop, without a window.</summary>
public sealed class ShopTests : IDisposable
{
    readonly HeadlessPlatform platform = new(1080, 1920);
    readonly DiContainer session;

    public ShopTests()
    {
        MorvicEnvironment.IsDebug = true;
        Engine.Start(platform);
        Time.Step = 1 / 30.0;
        session = GameStart.Begin();
        Session<Signal<GotoMainMenu_Event>>().Dispatch(new(IsSessionStartEvent: true));
        Until(() => Find<PlaySongScreen>() is { State: ScreenState.Active } && !Session<InteractionLocker>().Locked);
        Open(MainMenuModel.Tab.Shop);
        Until(() => Find<ShopScreen>() is { State: ScreenState.Active, Content.Elements.Count: > 0 });
    }

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
    }

    T Session<T>() => session.Resolve<T>()!;
    T Menus<T>() => Session<ContextHolder>().FrontendContext!.Container.Resolve<T>()!;
    T Find<T>() where T : UIScreen => Session<UIContainer>().GetScreen<T>()!;
    int Gems => Session<UserCurrencies>().ActualHardCurrencyAmount;
    static CurrencyDefinition GemCurrency => Config.GameConfig.CommonCurrencies.HardCurrency!;
    int ShownGems => Find<CurrencyHUD>().GetFirstTotalizerElement(GemCurrency)!.Value;
    ShopItemElement Offer(string label) => Find<ShopScreen>().Content.Elements.First(element => element.Offer!.Item is LegacyShopItem item && item.GetTemplate()!.idLabel == label);
    ShopItemElement Offer<T>() where T : IShopItem => Find<ShopScreen>().Content.Elements.First(element => element.Offer!.Item is T);

    void Open(MainMenuModel.Tab tab) => Routine.Start(Menus<MainMenuController>().StartFlow(tab));

    void Until(Func<bool> condition)
    {
        for (var start = Stopwatch.GetTimestamp(); !condition(); Engine.Frame())
            Assert.True(Stopwatch.GetElapsedTime(start).TotalSeconds < 30, "It never came to that.");
    }

    void Frames(int count)
    {
        while (count-- > 0) Engine.Frame();
    }

    void Cheat(CheatType cheat, int amount, long row = 0) =>
        Session<IMorvicClient>().Execute(new Cheat_MorvicAudit(Config.GameConfig.Root) { cheat = cheat, value1 = amount, longvalue1 = row });

    void SetGems(int amount) => Cheat(CheatType.Currency, amount - Gems, GemCurrency.id);

    /// <summary>As a finger would: a locked screen doesn't hear it, nor does what isn't there any more.</summary>
    void Press(SceneObject on, string button)
    {
        if (Session<InteractionLocker>().Locked) return;
        foreach (var found in on.GetAllInChildren<UIButton>().Where(candidate => candidate.Name == button)) found.OnTapped();
    }

    [Fact]
    public void The_daily_gift_is_given_once_and_flies_to_the_counter()
    {
        var before = Gems;
        var gift = Offer("daily-gift");
        var apologies = 0;
        Session<Signal<ShowPopupWithButtonsEvent>>().Add(_ => apologies++);
        Press(gift.Object, "Take");
        Press(gift.Object, "Take");
        Until(() => ShownGems == before + 20 && gift.Offer!.IsSoldOut);
        Press(gift.Object, "Take");
        Frames(10);
        Assert.Equal((before + 20, 0), (Gems, apologies));
        Assert.False(Session<InteractionLocker>().Locked);

        var badge = Menus<ShopScreenRoosters>();
        Assert.Equal(0, badge.Count);
        Cheat(CheatType.SkipTime, 24 * 60);
        Until(() => Offer("daily-gift").Offer!.IsSoldOut == false);
        Assert.Equal(1, badge.Count);
    }

    [Fact]
    public void One_gem_short_buys_nothing_and_says_so()
    {
        SetGems(24);
        Press(Offer("daily-cards").Object, "Price");
        Until(() => Find<WarningPopup>() is { State: not ScreenState.Inactive });
        Assert.Equal(24, Gems);
        Until(() => Find<WarningPopup>().State == ScreenState.Inactive && !Session<InteractionLocker>().Locked);

        SetGems(25);
        Press(Offer("daily-cards").Object, "Price");
        Press(Offer("daily-cards").Object, "Price");
        Until(() => Find<Boxes.OpenCaseFlow>() is { State: ScreenState.Active });
        Assert.Equal(0, ShownGems);
        Assert.True(Gems < 25); // There may be some in the box.
    }

    [Fact]
    public void An_offer_that_ends_while_it_is_looked_at_costs_nothing()
    {
        SetGems(500);
        var bundle = Offer<LiveOpsBundleShopItem>();
        Press(bundle.Object, bundle.Name);
        Until(() => Find<ShopItemDetailsDialog>() is { State: ScreenState.Active });
        var dialog = Find<ShopItemDetailsDialog>();
        Cheat(CheatType.SkipTime, 3 * 24 * 60);
        Press(dialog.Object, "Buy");
        Until(() => dialog.State == ScreenState.Inactive && Find<ShopScreen>().State == ScreenState.Active);
        Assert.Equal(500, Gems);
        Until(() => !Session<InteractionLocker>().Locked);
    }

    [Fact]
    public void A_song_that_was_bought_is_shown_at_home()
    {
        var songs = Session<UserBeatmaps>().Songs.Count;
        var offer = Offer<ThemedBoxShopItem>();
        SetGems(offer.Offer!.Cost!.amount);
        Press(offer.Object, "Price");
        Until(() => Find<Boxes.OpenCaseFlow>() is { State: ScreenState.Active });
        Assert.True(Menus<PlaySongScreenController>().Active);
        Assert.Equal(songs + offer.Offer.SongCount, Session<UserBeatmaps>().Songs.Count);
        Assert.Equal((0, 0), (Gems, ShownGems));
    }

    [Fact]
    public void What_the_player_has_won_elsewhere_is_not_sold_to_them()
    {
        SetGems(500);
        var skin = Offer("skin-stardust");
        Assert.False(skin.Offer!.IsSoldOut);
        Session<UserTrackSkins>().Cmd_AddUnlockedTrackSkin(((TrackSkinRewardTemplate)skin.Offer.Rewards[0]).trackSkin);
        skin.Setup(skin.Offer.Item);
        Press(skin.Object, "Price");
        Frames(10);
        Assert.Equal((true, 500), (skin.Offer.IsSoldOut, Gems));
    }

    [Fact]
    public void A_song_on_offer_is_heard_while_it_is_looked_at()
    {
        var offer = Offer<FeaturedSongShopItem>();
        var (music, home) = (Session<AppMusicSelector>(), Session<AppMusicSelector>().SongTemplate);
        Press(offer.Object, offer.Name);
        Until(() => Find<ShopItemDetailsDialog>() is { State: ScreenState.Active });
        Assert.Equal(offer.Offer!.Songs[0].Song, music.SongTemplate);
        Find<ShopItemDetailsDialog>().Close();
        Open(MainMenuModel.Tab.Main);
        Until(() => Find<PlaySongScreen>().State == ScreenState.Active);
        Assert.Equal(home, music.SongTemplate);
    }

    [Fact]
    public void A_new_name_is_taken_as_soon_as_it_is_bought()
    {
        Cheat(CheatType.Currency, 30, Config.GameConfig.CommonCurrencies.StarsCurrency!.id);
        Session<IMorvicClient>().Request(new RenamePlayerName_MorvicRpcReq(Config.GameConfig.Root) { name = "Ada" }, null);
        Cheat(CheatType.SkipTime, 8 * 24 * 60);
        Until(() => Find<ShopScreen>().Content.Elements.Any(element => element.Item is PlayerNameChangeShopItem));
        SetGems(100);
        Press(Offer<PlayerNameChangeShopItem>().Object, "Price");
        Until(() => Find<PlayerNameChangeScreen>() is { State: ScreenState.Active });
        Find<PlayerNameChangeScreen>().Close();
        // Whoever thinks it over keeps what they have paid for.
        Until(() => Find<PlayerNameChangeScreen>().State == ScreenState.Inactive && Offer<PlayerNameChangeShopItem>().Offer!.IsFree);
        Press(Offer<PlayerNameChangeShopItem>().Object, "Price");
        Until(() => Find<PlayerNameChangeScreen>().State == ScreenState.Active);
        Assert.Equal(0, Gems);
    }

    [Fact]
    public void An_offer_is_brought_to_the_middle()
    {
        Open(MainMenuModel.Tab.Main);
        Until(() => Find<PlaySongScreen>().State == ScreenState.Active && !Session<InteractionLocker>().Locked);
        var item = Session<ShopSystem>().GetCurrentShopItems().First(item => item.GetTemplate()!.idLabel == "icon-mouse");
        Menus<ShopScreenController>().Show(item);
        Until(() => Find<ShopScreen>().State == ScreenState.Active && !Session<InteractionLocker>().Locked && Offer("icon-mouse").Rect.ScreenArea is var area && Math.Abs(area.Min.Y + area.Size.Y / 2 - 960) < 100);
    }

    [Fact]
    public void A_great_offer_comes_home_once()
    {
        Open(MainMenuModel.Tab.Main);
        Until(() => Find<PlaySongScreen>().State == ScreenState.Active && !Session<InteractionLocker>().Locked);
        Cheat(CheatType.Currency, 30, Config.GameConfig.CommonCurrencies.StarsCurrency!.id);
        SetGems(150);
        // The packs take turns.
        for (var days = 0; days < 8 && !Session<ShopSubSystems>().FindAlertToShowNow().Exists(); days++) Cheat(CheatType.SkipTime, 24 * 60);
        var alerts = Menus<VantorFactory>().Instantiate<ShopAlerts>();
        Routine.Start(alerts.TryShow()!);
        Until(() => Find<ShopItemDetailsDialog>() is { State: ScreenState.Active });
        Assert.Null(alerts.TryShow());
        // Home shows what was bought, one thing at a time.
        Press(Find<ShopItemDetailsDialog>().Object, "Buy");
        Until(() => Find<ShopItemDetailsDialog>().State == ScreenState.Inactive);
        Assert.Equal((0, true), (Gems, Menus<HomePopups>().IsShowing));
    }
}
