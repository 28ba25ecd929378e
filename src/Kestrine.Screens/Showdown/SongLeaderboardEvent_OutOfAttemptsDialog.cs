using System.Collections;
using Kestrine.Game.Ads;
using Kestrine.Game.Commands;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Showdown;

/// <summary>Offers another attempt for gems or for watching an ad, if there is enough time for it.</summary>
public sealed class SongLeaderboardEvent_OutOfAttemptsDialog : UIDialog, IUnsolicitedOffer
{
    /// <summary>
    /// The offer ends this many seconds before the room closes. After a later purchase, the room would close before the song begins.
    /// </summary>
    const double SecondsToBegin = 10;

    [Inject] readonly BuyingHelper buyingHelper = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject(Optional = true)] readonly VideoAdShowHelper? videoAdShowHelper = null;

    /// <summary>Has the state "CanWatchAd".</summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] UIButton payWithGemBtn = null!, watchAdBtn = null!;
    [Authored] CostElement? payWithGemElement = null;
    [Authored] UIButton[] closeBtns = [];
    /// <summary>Shows how many gems the player has. This includes gems that they buy while the dialog is open.</summary>
    [Authored] CurrencyTotalizerElement? currencyTotalizerElement = null;

    LiveOpsLeaderboardEvent evtGame = null!;
    Action? boughtCallback;
    bool isWatchingAd;

    [Inject]
    void Listen()
    {
        payWithGemBtn.AddListener(Pay);
        watchAdBtn.AddListener(WatchAd);
        AddExits(closeBtns);
    }

    public void Setup(LiveOpsLeaderboardEvent game, Action boughtAction)
    {
        evtGame = game;
        boughtCallback = boughtAction;
        PriceDisplay.Show(payWithGemBtn, payWithGemElement, game.BuyAttemptCost?.currency, game.BuyAttemptCost?.amount ?? 0);
        isWatchingAd = false;
        if (state) state["CanWatchAd"] = CanWatchAd;
        if (CanWatchAd) videoAdShowHelper!.TrackOffer(VideoAdInProgressType.SongLeaderboardEventAttempt, VideoAdType.RewardedAd);
        ShowGems();
    }

    void ShowGems()
    {
        if (currencyTotalizerElement) currencyTotalizerElement.UpdateToLatestValues();
    }

    public static bool IsThereTime(LiveOpsLeaderboardEvent game) =>
        game.InAnActiveLeaderboard && game.IsRoomOpenForPlays(-SecondsToBegin);

    bool CanWatchAd => videoAdShowHelper?.ReadyToWatchAdForSongLeaderboardEventExtraTurn(evtGame) == true;

    void WatchAd()
    {
        if (!CanClose() || isWatchingAd || !CanWatchAd || !IsThereTime(evtGame)) return;
        isWatchingAd = true;
        videoAdShowHelper!.ShowVideoAdForSongLeaderboardEventExtraTurn(evtGame.Template, () =>
        {
            Logger.Log("Watched ad for extra attempt");
            isWatchingAd = false;
            if (this) TryClose(boughtCallback);
        }, () =>
        {
            Logger.Log("Cancelled ad watch for extra attempt");
            isWatchingAd = false;
        });
    }

    void Pay()
    {
        if (!CanClose() || !IsThereTime(evtGame)
            || !buyingHelper.CanAffordOrShowDialog(evtGame.BuyAttemptCost, IAPTrafficSource.SongLeaderboardEvent_BuySong, _ => ShowGems()))
            return;
        // If the time for new attempts ends in exactly this frame, the purchase is refused.
        var hasBought = morvicClient.ExecuteAndCaptureEvent<Transaction>(
            new BuyAttemptForLeaderboardEvent_MorvicAudit(evtGame.Template.Root) { game = evtGame.Template }).HasValue;
        TryClose(hasBought ? boughtCallback : null);
    }

    protected override IEnumerator TransitionIn()
    {
        if (currencyTotalizerElement)
            screenManager!.UseScreen<CurrencyHUD>(this, hud => hud.RegisterTotalizers([currencyTotalizerElement]));
        return base.TransitionIn();
    }

    protected override IEnumerator TransitionOut()
    {
        if (currencyTotalizerElement)
            screenManager!.UseScreen<CurrencyHUD>(this, hud => hud.UnregisterTotalizer(currencyTotalizerElement));
        return base.TransitionOut();
    }

    protected override void OnUpdate()
    {
        if (State == ScreenState.Active && !isWatchingAd && !IsThereTime(evtGame)) Close();
    }
}
