using System.Collections;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.Shop;

/// <summary>
/// Opens the details of offers. An offer can have its own dialog in the configuration; otherwise, the default dialog is used.
/// </summary>
public sealed class ShopItemDialogs(
    ScreenManager screenManager, VantorFactory vantorFactory, ICoroutineRunner coroutineRunner, GameConfig gameConfig,
    FeatureFlags featureFlags, ShopSubSystems shopSubSystems, IMorvicClient morvicClient, DiContainer container)
{
    IOfferDialog[] OwnDialogs => field ??= container.Resolve<IOfferDialog[]>() ?? [];

    public void Open(IShopItem item)
    {
        if (Array.Exists(OwnDialogs, own => own.TryOpen(item))) return;
        if (FindOwn(item) != null) coroutineRunner.StartCoroutine(Show(item));
        else screenManager.RequestDialog<ShopItemDetailsDialog>(dialog => dialog.Setup(item));
    }

    /// <summary>Shows an offer's details. The routine ends when the player has closed them.</summary>
    public IEnumerator Show(IShopItem item) => Show(item, FindOwn(item), isFullScreen: false);

    /// <summary>Shows an offer on the home screen, without the player having asked for it.</summary>
    public IEnumerator ShowAtHome(IShopItem item) => ShowFullScreen(item, item switch
    {
        LegacyShopItem configured => configured.GetVisuals()?.HomeScreenDialogAsset,
        LiveOpsBundleShopItem bundle => bundle.HomeScreenFullDialogPrefab,
        _ => null,
    }, opensByItself: true);

    /// <summary>Shows an offer because it may contain a song that the player is interested in.</summary>
    public IEnumerator ShowForSong(IShopItem item) => item is LiveOpsBundleShopItem
        ? ShowFullScreen(item, gameConfig.LiveOpsBundleSettings.curatedBundleFullScreenDialogPrefab ?? FindOwn(item), opensByItself: false)
        : Show(item);

    IEnumerator ShowFullScreen(IShopItem item, VantorAsset? own, bool opensByItself)
    {
        if (featureFlags.RefreshShopSystemsOnLiveOpsBundlePopup && shopSubSystems.NeedToUpdateSystems())
            morvicClient.Execute(new UpdateShopSystems_MorvicAudit(gameConfig.Root));
        return Show(item, own, isFullScreen: true, opensByItself);
    }

    IEnumerator Show(IShopItem item, VantorAsset? own, bool isFullScreen, bool opensByItself = false) =>
        screenManager.ShowDialog<ShopItemDetailsDialog>(own, vantorFactory, dialog => dialog.Setup(item, isFullScreen, opensByItself));

    VantorAsset? FindOwn(IShopItem item) => item switch
    {
        LegacyShopItem configured => configured.GetVisuals()?.PreviewDialogAsset,
        LiveOpsBundleShopItem bundle => bundle.ShopDetailsDialogPrefab,
        FeaturedSongShopItem song => song.ShopDetailsDialogPrefab,
        ThemedBoxShopItem => gameConfig.ShopSettings.ThemeBoxSettings?.shopDetailsDialogPrefab,
        LeaderboardEventBundleShopItem => gameConfig.ShopSettings.LeaderboardEventBundleSettings?.shopDetailsDialogPrefab,
        PlayerNameChangeShopItem => gameConfig.ShopSettings.PlayerNameChangeSettings?.shopItemDetailsPrefab,
        _ => null,
    };
}
