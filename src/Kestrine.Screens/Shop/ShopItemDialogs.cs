using System.Collections;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.Shop;

/// <summary>Opens an offer's details, in the dialog that the configuration names for it, or in the default one.</summary>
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

    /// <summary>Shows an offer's details, and waits until the player has closed them.</summary>
    public IEnumerator Show(IShopItem item) => Show(item, FindOwn(item), isFullScreen: false);

    /// <summary>Shows an offer that the player hasn't asked for, on the home screen.</summary>
    public IEnumerator ShowAtHome(IShopItem item) => ShowFullScreen(item, item switch
    {
        LegacyShopItem configured => configured.GetVisuals()?.HomeScreenDialogAsset,
        LiveOpsBundleShopItem bundle => bundle.HomeScreenFullDialogPrefab,
        _ => null,
    }, hasComeUnasked: true);

    /// <summary>Shows an offer that may hold a song which the player has come across.</summary>
    public IEnumerator ShowForSong(IShopItem item) => item is LiveOpsBundleShopItem
        ? ShowFullScreen(item, gameConfig.LiveOpsBundleSettings.curatedBundleFullScreenDialogPrefab ?? FindOwn(item), hasComeUnasked: false)
        : Show(item);

    IEnumerator ShowFullScreen(IShopItem item, VantorAsset? own, bool hasComeUnasked)
    {
        if (featureFlags.RefreshShopSystemsOnLiveOpsBundlePopup && shopSubSystems.NeedToUpdateSystems())
            morvicClient.Execute(new UpdateShopSystems_MorvicAudit(gameConfig.Root));
        return Show(item, own, isFullScreen: true, hasComeUnasked);
    }

    IEnumerator Show(IShopItem item, VantorAsset? own, bool isFullScreen, bool hasComeUnasked = false) =>
        screenManager.ShowDialog<ShopItemDetailsDialog>(own, vantorFactory, dialog => dialog.Setup(item, isFullScreen, hasComeUnasked));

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
