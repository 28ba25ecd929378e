using Kestrine.Game.Ads;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.Payments;

/// <summary>The shop's daily gift can be had twice: the second time for an ad.</summary>
public sealed class DailyGiftAd(
    UserVideoAds userVideoAds, LumoraVideoAdController lumoraVideoAdController, VideoAdShowHelper videoAdShowHelper,
    Requirements requirements, KestrineTime time, ShopSystem shopSystem, IMorvicClient morvicClient)
{
    /// <summary>Whether a gift that was taken once can be taken again for an ad: not at all, later, or now.</summary>
    public enum State { None, Waiting, Ready }

    readonly HashSet<uint> offered = [];

    VideoAdsShopSettings? Settings => userVideoAds.ActiveVideoAdsProfile?.shopSettings;

    public bool IsGift(ShopItemTemplate? template) => Settings?.freeGemShopItemVisual is { } look && template?.ItemVisual == look;

    /// <summary>Whether the item is the daily gift and was taken once, so that the next time is for an ad.</summary>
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

    /// <summary>How often an available gift can still be taken. The last time counts only if there is an ad for it.</summary>
    public int CountWithinReach(LegacyShopItem item)
    {
        var taken = item.GetTimesPurchased();
        var canWatch = HasAd && !IsInCooldown(item) && (taken == 0 || userVideoAds.IsAllowedToCollectFreeGemsThisSession);
        return Math.Max(1, item.GetMaxPurchaseCount() - taken - (canWatch ? 0 : 1));
    }

    /// <summary>When the gift can be taken for an ad. Null unless the player only has to wait.</summary>
    public DateTime? GetCooldownEnd(LegacyShopItem item) =>
        GetState(item) == State.Waiting ? item.GetTimeOfLastPurchase() + Settings!.freeGemAdCooldown : null;

    /// <summary>Called before a purchase. Once the first gift is taken, an ad can give the second.</summary>
    public void OnBuying(LegacyShopItem item)
    {
        if (IsGift(item.GetTemplate()) && item.GetTimesPurchased() == 0)
            morvicClient.Execute(new SetAllowVideoAdsFreeGems_MorvicAudit(Config.Root)
            {
                allowVideoAdsFreeGems = true, shopItemTemplate = item.GetTemplate(),
            });
    }

    /// <summary>Reports the offer of an ad that the player can watch now, once for each visit to the shop.</summary>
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
