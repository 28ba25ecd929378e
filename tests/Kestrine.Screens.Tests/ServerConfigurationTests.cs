using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Online.Rpc;
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Shop;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Shell;
using Kestrine.Screens.Shop;
using Kestrine.Tests;
using Quillon.Serialisation;
using Vantor.Platforms;

namespace Kestrine.Screens.Tests;

/// <summary>A server whose configuration has a new price, which the game downloads.</summary>
public sealed class ServerConfigurationTests : IDisposable
{
    const string Shop = "money-changer";
    const int NewPrice = 700;

    readonly HeadlessPlatform platform = new(1080, 1920);
    readonly string folder = Directory.CreateTempSubdirectory("kestrine-peer-").FullName;
    readonly PeerProcess peer;
    readonly int shippedPrice;
    PeerConnection? on;
    DiContainer? session;

    public ServerConfigurationTests()
    {
        Engine.Start(platform);
        Config.ResetConfigs();
        shippedPrice = Price;
        peer = new(folder, $"--content \"{CreateLibrary()}\"");
    }

    public void Dispose()
    {
        on?.Dispose();
        peer.Dispose();
        // Other tests begin with the shipped configuration.
        Config.ResetConfigs();
        ConfigFiles.CacheFolder = "";
        Engine.Shutdown();
        platform.Dispose();
        Directory.Delete(folder, true);
    }

    static DiContainer App => Quillon.Hosting.Contexts.AppContext.Instance.Container;
    static ErrorHandling Errors => App.Resolve<ErrorHandling>()!;

    /// <summary>The price that the shop shows.</summary>
    static int Price => PriceIn(Config.GameConfig).amount;

    static CurrencyAmountTO PriceIn(GameConfig config) =>
        ((InGameCurrencyPurchasableTemplate)config.ShopItems.First(static item => item.idLabel == Shop).PurchasableTemplate!).Cost!;

    string CreateLibrary()
    {
        var library = Directory.CreateDirectory(Path.Combine(folder, "content")).FullName;
        var baked = Directory.CreateDirectory(Path.Combine(library, "baked")).FullName;
        foreach (var file in Directory.GetFiles(Path.Combine(Assets.ContentFolder, "baked"), "*.bytes"))
            File.Copy(file, Path.Combine(baked, Path.GetFileName(file)));
        var path = Path.Combine(baked, "GameConfig.bytes");
        var shipped = File.ReadAllBytes(path);
        var changed = ProtoItem.FromBytes<GameConfig>(shipped, new TesselRoot());
        changed.RegisterToRoot(changed.Root, true);
        PriceIn(changed).amount = NewPrice;
        File.WriteAllBytes(path, changed.ToBytes());
        Directory.CreateDirectory(Path.Combine(folder, "patches"));
        File.WriteAllBytes(
            Path.Combine(folder, "patches", "GameConfig." + ChecksumCalculator.Calc(shipped)),
            BinaryDiff.Create(shipped, changed.ToBytes()));
        return library;
    }

    void RestartPeerWith(Action<GameConfig> change)
    {
        peer.Kill();
        var path = Path.Combine(folder, "content", "baked", "GameConfig.bytes");
        var config = ProtoItem.FromBytes<GameConfig>(File.ReadAllBytes(path), new TesselRoot());
        config.RegisterToRoot(config.Root, true);
        change(config);
        File.WriteAllBytes(path, config.ToBytes());
        peer.Restart();
    }

    static void Until(Func<bool> condition) => Eventually.Await(condition, Engine.Frame);

    void Begin()
    {
        on = new(peer);
        Routine.Start(GameStart.Begin(begun => session = begun));
    }

    void BeginAnew()
    {
        var before = session;
        App.Resolve<Signal<RestartEvent>>()!.Dispatch(default);
        Until(() => SessionContext.Current is { } current && current && current.Container != before);
        session = SessionContext.Current!.Container;
    }

    [Theory]
    [InlineData("damage 0")]
    // In these cases the patch is damaged or cut off, so the game loads the whole file instead.
    [InlineData("damage 1")]
    [InlineData("cut 1")]
    public void A_new_price_from_the_server_applies_even_if_the_configuration_patch_is_damaged(string fault)
    {
        peer.Tell(fault);
        Begin();
        Until(() => session != null);
        Assert.Equal(NewPrice, Price);
        // The rules use the same configuration object as the shop.
        Assert.Same(Config.GameConfig, session!.Resolve<GameConfig>());
        Assert.Equal(NewPrice, Price);
        BeginAnew();
        Assert.Equal(NewPrice, Price);
        Assert.Null(Errors.QueuedIncident);
    }

    [Fact]
    public void A_feature_that_the_server_disables_stays_available_until_the_session_ends()
    {
        // Seasons must run for this new player, too.
        RestartPeerWith(static config => config.SeasonSettings.requirement = null);
        Begin();
        Until(() => session != null);
        var seasons = session!.Resolve<UserSeasons>()!;
        Assert.True(seasons.ShouldChangeSeasonNow());
        RestartPeerWith(static config => config.FeatureFlags.SeasonsEnabled = null);
        session.Resolve<IMorvicClient>()!.Execute(new Season_UpdateSeason_MorvicAudit(Config.Root));
        Assert.NotNull(seasons.ActiveSeason);
        var connection = SceneObject.FindAll<RpcServices>().Last();
        connection.GetService<WriteAccessGameService>()!.Flush();
        Until(() => connection.NumberOfRequestsInQueue == 0);
        Assert.Null(Errors.QueuedIncident);
        BeginAnew();
        Assert.Null(Errors.QueuedIncident);
        Assert.Null(session.Resolve<UserSeasons>()!.ActiveSeason);
    }

    [Fact]
    public void The_shop_shows_the_price_that_the_server_has_changed()
    {
        Begin();
        Until(() => session != null);
        session!.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        T? Find<T>() where T : UIScreen => session.Resolve<UIContainer>()!.GetScreen<T>();
        Until(() => Find<PlaySongScreen>() is { State: ScreenState.Active });
        Routine.Start(session.Resolve<ContextHolder>()!.FrontendContext!.Container.Resolve<MainMenuController>()!
            .StartFlow(MainMenuModel.Tab.Shop));
        Until(() => Find<ShopScreen>() is { State: ScreenState.Active, Content.Elements.Count: > 0 });
        var offer = Find<ShopScreen>()!.Content.Elements.First(
            static element => element.Offer!.Item is LegacyShopItem item && item.GetTemplate()!.idLabel == Shop);
        Assert.Contains($"{NewPrice}", offer.Object.GetAllInChildren<TamberText>().Select(static label => label.Text));
    }

    [Fact]
    public void Without_the_server_the_game_uses_the_shipped_configuration()
    {
        Begin();
        Until(() => session != null);
        on!.Dispose();
        on = null;
        Engine.Shutdown();
        foreach (var handle in Config.AllConfigHandles) handle.Reload();
        Engine.Start(platform);
        GameStart.Begin();
        Assert.Equal(shippedPrice, Price);
    }

    [Fact]
    public void Damaged_configuration_files_are_ignored_and_the_player_is_told()
    {
        peer.Tell("damage 2");
        Begin();
        Until(() => Errors.QueuedIncident != null);
        Assert.Equal(60101, Errors.QueuedIncident!.ErrorCode);
        Assert.Equal(shippedPrice, Price);
        Until(() => Errors.QueuedIncident == null);
        // The login has ended: it doesn't continue behind the popup.
        Assert.False(LoginContext.Exists);
        BeginAnew();
        Assert.Equal(NewPrice, Price);
    }

    [Fact]
    public void A_full_disk_does_not_prevent_the_use_of_the_new_configuration()
    {
        // Where there is a file, no folder of that name can be created.
        File.WriteAllBytes(Path.Combine(platform.DataFolder, "config"), []);
        Begin();
        Until(() => session != null);
        Assert.Equal(NewPrice, Price);
        BeginAnew();
        Assert.Equal(NewPrice, Price);
        Assert.Null(Errors.QueuedIncident);
    }
}
