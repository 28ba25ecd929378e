using Kestrine.Game.Delivery.Queue;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>Shows which network is used for downloads, or that there is no connection.</summary>
public sealed class InternetConnectionStateToggle : UIElement
{
    [Inject] readonly AppAssetBundleQueue queue = null!;
    [Inject] readonly NetworkMonitor networkMonitor = null!;

    [Authored] FlowMultiToggle? state = null;

    protected override void OnCreated()
    {
        if (state) state.Setup();
        OnUpdate();
    }

    protected override void OnUpdate()
    {
        if (!state) return;
        var reachability = networkMonitor.Reachability;
        state["noconnection"] = reachability == NetworkReachability.NotReachable;
        state["mobile"] = reachability == NetworkReachability.ReachableViaCarrierDataNetwork
            || queue.ActiveState == AppAssetBundleQueue.eActiveState.PausedStorageLow;
        state["wifi"] = reachability == NetworkReachability.ReachableViaLocalAreaNetwork;
    }
}
