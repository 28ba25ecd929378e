using System.Collections;
using State = Kestrine.Screens.Showdown.SongLeaderboardEvent_MainElementState.State;

namespace Kestrine.Screens.Showdown;

// The offer of tickets for the wheel in exchange for watching an ad.
public sealed partial class SongLeaderboardEvent_MainElement
{
    const string BuyingLock = "BuyingToken";

    bool isBuyingToken;

    /// <summary>
    /// Shows or hides the offer of tickets for watching an ad. Called in each frame, since an ad may become available at any time.
    /// </summary>
    void ShowAdForTokens()
    {
        var isOffered = !isBuyingToken && Shown is not (State.joining or State.ending)
            && videoAdShowHelper?.ReadyToWatchAdForSongLeaderboardEventBuyToken(Event) == true;
        if (isOffered == state[nameof(State.canWatchVideoAdsForTokens)]) return;
        state[nameof(State.canWatchVideoAdsForTokens)] = isOffered;
        if (!isOffered) return;
        if (videoAdTokenRewardLabel)
            videoAdTokenRewardLabel.SetLoc(TamberLang.GetTranslator("songleaderboard-ad-token-prize")
                .Bind("count", userVideoAds.ActiveVideoAdsProfile!.liveOpsLeaderboardBuyPrizeTokenSettings!.prizeTokenCount));
        videoAdShowHelper!.TrackOffer(VideoAdInProgressType.SongLeaderboardEventBuyPrizeTokens, VideoAdType.RewardedAd);
    }

    void WatchAdForTokens()
    {
        if (isBuyingToken || videoAdShowHelper?.ReadyToWatchAdForSongLeaderboardEventBuyToken(Event) != true) return;
        isBuyingToken = true;
        videoAdShowHelper.ShowVideoAdForSongLeaderboardEventBuyToken(
            Event.Template, result =>
            {
                Logger.Log("Watched ad for prize token");
                coroutineRunner.StartCoroutine(BringTokens(result.Value.Transaction));
            }, () =>
            {
                Logger.Log("Cancelled ad watch for prize token");
                isBuyingToken = false;
            });
    }

    IEnumerator BringTokens(Transaction? transaction)
    {
        if (transaction != null)
        {
            using (eventBus.LockInteraction(BuyingLock))
            {
                yield return currencyCollector.CollectCurrencies(
                    this ? videoAdPrizeTokenAnimSource : null, [.. transaction.FindUnseenStepsOfType<CurrencyTransactionStep>()]);
                yield return currencyCollector.WaitUntilLanded();
            }
            while (featureFlags.MarkTransactionSeenWaitForRPCs && morvicClient.WaitingForRpcResult) yield return null;
            transactionStepRewarderHelper.SendAllTransactionStepsSeenAudit(transaction);
        }
        isBuyingToken = false;
        UpdateIfThere();
    }
}
