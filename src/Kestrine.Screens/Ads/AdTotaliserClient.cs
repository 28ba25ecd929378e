using Kestrine.Game.Ads;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.Ads;

/// <summary>Shows the ads of the ad ladder, and updates the ladder when it expires or its cooldown ends.</summary>
public sealed class AdTotaliserClient : IUpdatableBehaviour, IDiDestroyedHandler
{
    const double SecondsBetweenRefresh = 1;

    [Inject] readonly UserAdTotaliser userAdTotaliser = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly ICoroutineRunner runner = null!;
    [Inject] readonly VideoAdShowHelper videoAdsHelper = null!;
    [Inject] readonly LumoraVideoAdController lumoraAdController = null!;
    [Inject] readonly Signal<AdTotaliserUpdatedEvent> adTotaliserUpdated = null!;

    bool inCooldown;
    double nextRefreshTime = Time.Now + SecondsBetweenRefresh;

    /// <summary>Whether an ad is running. The ladder isn't changed until the ad has ended.</summary>
    public bool CurrentlyWatchingAd { get; set; }
    public bool IsAdAvailable => lumoraAdController.IsAdAvailableForAdTotaliser;

    [Inject]
    void Listen(IDiUpdater updater, IDiDestroyer destroyer)
    {
        updater.AddUpdatable(this);
        destroyer.AddDestroyable(this);
        adTotaliserUpdated.Add(HandleStateUpdate);
        inCooldown = userAdTotaliser.IsOnCooldown();
    }

    public void OnDiDestroyed() => adTotaliserUpdated.Remove(HandleStateUpdate);

    void HandleStateUpdate(AdTotaliserUpdatedEvent _) => inCooldown = userAdTotaliser.IsOnCooldown();

    public void Update()
    {
        if (Time.Now < nextRefreshTime) return;
        nextRefreshTime += SecondsBetweenRefresh;
        if (userAdTotaliser.HasTotaliserExpired())
        {
            // The command starts the next ladder, so it isn't sent if no ladder can start.
            if (!CurrentlyWatchingAd && !morvicClient.WaitingForRpcResult && userAdTotaliser.ShouldShowAdTotaliser())
                morvicClient.Execute(new AdTotaliserExpired_MorvicAudit(Config.Root));
        }
        else if (inCooldown && !userAdTotaliser.IsOnCooldown()) adTotaliserUpdated.Dispatch(default);
    }

    /// <param name="onSuccess">Called if the ad has completed a step of the ladder.</param>
    public void ShowAdTotaliserAd(Action onSuccess, Action onFail) => runner.StartCoroutine(
        videoAdsHelper.ShowVideoAdForAdTotaliserCoroutine(() =>
        {
            var hasCounted = false;
            morvicClient.ExecuteAndCaptureEvents<AdTotaliserUpdatedEvent>(
                new WatchAdTotaliserAd_MorvicAudit(Config.Root), _ => hasCounted = true);
            if (hasCounted) onSuccess();
            else onFail();
        }, onFail));
}
