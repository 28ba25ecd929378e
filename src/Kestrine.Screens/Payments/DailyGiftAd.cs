using Kestrine.Game.Ads;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.Payments;

/// <summary>Lets the player take the shop's daily gift a second time after watching an ad.</summary>
public sealed class DailyGiftAd(
    UserVideoAds userVideoAds, LumoraVideoAdController lumoraVideoAdController, VideoAdShowHelper videoAdShowHelper,
    Requirements requirements, KestrineTime time, ShopSystem shopSystem, IMorvicClient morvicClient)
{
    /// <summary>
    /// The state of the ad that gives the gift a second time: there is none, it can be watched later, or it can be watched now.
    /// </summary>
    public enum State { None, Waiting, Ready }

    readonly HashSet<uint> offered = [];

    VideoAdsShopSettings? Settings => userVideoAds.ActiveVideoAdsProfile?.shopSettings;

    public bool IsGift(ShopItemTemplate? template) => Settings?.freeGemShopItemVisual is { } look && template?.ItemVisual == look;

    /// <summary>
    /// Whether this is the daily gift and the player has taken it once. To take it a second time, they have to watch an ad.
    /// </summary>
    public bool IsDue(LegacyShopItem item) =>
        IsGift(item.GetTemplate()) && item.GetMaxPurchaseCount() == 2 && item.GetTimesPurchased() == 1;

    public bool CanWatch(LegacyShopItem item) => GetState(item) == State.Ready;

    public State GetState(LegacyShopItem item)
    {
        if (!IsDue(item) || !HasAd || !userVideoAds.IsAllowedToCollectFreeGemsThisSession) return State.None;
        return IsInCooldown(item) ? State.Waiting : State.Ready;
    }

    bool HasAd => Settings is { enabled: true } settings && requirements.IsRequirementsMet(settings.canShowRequirement)
        && lumoraVideoAdController.IsAdAvailableForDailyGems;
    bool IsInCooldown(LegacyShopItem item) => item.GetTimeOfLastPurchase() + Settings!.freeGemAdCooldown > time.Timestamp;

    /// <summary>
    /// Returns how many more times an available gift can be taken. The last time counts only if an ad is available for it.
    /// </summary>
    public int CountWithinReach(LegacyShopItem item)
    {
        var taken = item.GetTimesPurchased();
        var canWatch = HasAd && !IsInCooldown(item) && (taken == 0 || userVideoAds.IsAllowedToCollectFreeGemsThisSession);
        return Math.Max(1, item.GetMaxPurchaseCount() - taken - (canWatch ? 0 : 1));
    }

    /// <summary>Returns when the ad for the gift can be watched. Null if it can be watched now, or not at all.</summary>
    public DateTime? GetCooldownEnd(LegacyShopItem item) =>
        GetState(item) == State.Waiting ? item.GetTimeOfLastPurchase() + Settings!.freeGemAdCooldown : null;

    /// <summary>
    /// Allows the ad for the second daily gift, if the player is about to take the first one. Called before each purchase.
    /// </summary>
    public void OnBuying(LegacyShopItem item)
    {
        if (IsGift(item.GetTemplate()) && item.GetTimesPurchased() == 0)
            morvicClient.Execute(new SetAllowVideoAdsFreeGems_MorvicAudit(Config.Root)
            {
                allowVideoAdsFreeGems = true, shopItemTemplate = item.GetTemplate(),
            });
    }

    /// <summary>
    /// Reports to analytics that an ad for the gift is offered, if it can be watched now. This happens once per visit to the shop.
    /// </summary>
    public void TrackOffer(LegacyShopItem item)
    {
        if (CanWatch(item) && item.GetTemplate() is { } template && offered.Add(template.id))
            videoAdShowHelper.TrackOffer(VideoAdInProgressType.DailyFreeGems, Settings!.freeGemAdType, template.idLabel);
    }

    public void OnShopOpened() => offered.Clear();

    /// <param name="onWatched">Called after the ad, if the shop still has the gift.</param>
    public void Watch(LegacyShopItem item, Action onWatched, Action onFail) =>
        videoAdShowHelper.ShowVideoAdForShopItem(item.GetTemplate(), () =>
        {
            if (shopSystem.GetShopItemForTemplate(item.GetTemplate()) != null) onWatched();
            else
            {
                Logger.WarnCh(
                    "VideoAds", "Was not able to give shopItem for video ad watch - the shop probably refreshed during the video watch.");
                onFail();
            }
        }, onFail, VideoAdInProgressType.DailyFreeGems);
}
