using Kestrine.Game.Commands;
using Kestrine.Game.Tutorials;

namespace Kestrine.Screens.Shop;

/// <summary>Lets new items into the shop when their time has come, wherever in the menus the player is.</summary>
public sealed class ShopSystemUpdater(
    ShopSystem shopSystem, KestrineTime time, IMorvicClient morvicClient, GameConfig gameConfig,
    AppStateMonitor appStateMonitor, UserVideoAds userVideoAds, Signal<FtueStateInvalidatedEvent> ftueStateInvalidated)
    : IUpdatableBehaviour
{
    bool isDirtyCheckRefresh = true;

    [Inject]
    void Listen(IDiUpdater updater) => updater.AddUpdatable(this);

    public void MarkDirtyToCheckRefresh() => isDirtyCheckRefresh = true;

    public void Update()
    {
        // The shop isn't updated during a song, nor during an ad: the item for which the player watches it has to stay.
        if (appStateMonitor.appState != AppStateType.Frontend || userVideoAds.IsAdInProgress) return;
        isDirtyCheckRefresh |= shopSystem.HasNextNewShopItemDisplayTime() && time.Timestamp >= shopSystem.GetNextNewShopItemDisplayTime();
        if (!isDirtyCheckRefresh || morvicClient.WaitingForRpcResult) return;
        isDirtyCheckRefresh = false;
        morvicClient.Execute(new ShopSystemRefresh_MorvicAudit(gameConfig.Root));
        // A new day may have brought a gift, of which the shop's tab tells.
        ftueStateInvalidated.Dispatch(default);
    }
}
