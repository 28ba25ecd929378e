using Kestrine.Game.Commands;
using Kestrine.Game.Tutorials;

namespace Kestrine.Screens.Shop;

/// <summary>Adds new offers to the shop as soon as they are due, no matter which menu is open.</summary>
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
        // The shop isn't updated during a song, or while the player watches an ad for an offer, since this offer mustn't disappear.
        if (appStateMonitor.appState != AppStateType.Frontend || userVideoAds.IsAdInProgress) return;
        isDirtyCheckRefresh |= shopSystem.HasNextNewShopItemDisplayTime() && time.Timestamp >= shopSystem.GetNextNewShopItemDisplayTime();
        if (!isDirtyCheckRefresh || morvicClient.WaitingForRpcResult) return;
        isDirtyCheckRefresh = false;
        morvicClient.Execute(new ShopSystemRefresh_MorvicAudit(gameConfig.Root));
        // There may be a new daily gift, which the badge on the shop's tab has to show.
        ftueStateInvalidated.Dispatch(default);
    }
}
