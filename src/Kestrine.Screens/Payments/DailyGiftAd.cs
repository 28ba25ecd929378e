using Kestrine.Game.Ads;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.Payments;

/// <summary>The shop's daily gift can be had twice: the second time for an ad.</summary>
public sealed class DailyGiftAd(
    UserVideoAds userVideoAds, LumoraVideoAdController lumoraVideoAdController, VideoAdShowHelper videoAdShowHelper,
    Requirements requirements, KestrineTime time, ShopSystem shopSystem, IMorvicClient morvicClient)
{
    /// <summary>What an ad can do for a gift that was taken once.</summary>
    public enum State { None, Waiting, Ready }

    readonly HashSet<uint> offered = [];

    VideoAdsShopSettings? Settings => userVideoAds.ActiveVideoAdsProfile?.shopSettings;

    public bool IsGift(ShopItemTemplate? template) => Settings?.freeGemShopItemVisual is { } look && template?.ItemVisual == look;

    /// <summary>It has been taken once.</summary>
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

    /// <summary>How often a gift that can be had now is still to be had; its last time only where there is an ad for it.</summary>
    public int CountWithinReach(LegacyShopItem item)
    {
        var taken = item.GetTimesPurchased();
        var canWatch = HasAd && !IsInCooldown(item) && (taken == 0 || userVideoAds.IsAllowedToCollectFreeGemsThisSession);
        return Math.Max(1, item.GetMaxPurchaseCount() - taken - (canWatch ? 0 : 1));
    }

    /// <summary>When the second time comes within reach, if only time is missing.</summary>
    public DateTime? GetCooldownEnd(LegacyShopItem item) =>
        GetState(item) == State.Waiting ? item.GetTimeOfLastPurchase() + Settings!.freeGemAdCooldown : null;

    /// <summary>With the first one, the second comes within reach.</summary>
    public void OnBuying(LegacyShopItem item)
    {
        if (IsGift(item.GetTemplate()) && item.GetTimesPurchased() == 0)
            morvicClient.Execute(new SetAllowVideoAdsFreeGems_MorvicAudit(Config.Root)
            {
                allowVideoAdsFreeGems = true, shopItemTemplate = item.GetTemplate(),
            });
    }

    /// <summary>Counts the ad that the player can watch now, once for each visit to the shop.</summary>
    public void TellOffer(LegacyShopItem item)
    {
        if (CanWatch(item) && item.GetTemplate() is { } template && offered.Add(template.id))
            videoAdShowHelper.TellOffer(VideoAdInProgressType.DailyFreeGems, Settings!.freeGemAdType, template.idLabel);
    }

    public void OnShopOpened() => offered.Clear();

    /// <param name="onWatched">Only if the shop still has it.</param>
    public void Watch(LegacyShopItem item, Action onWatched, Action onFail) => videoAdShowHelper.ShowVideoAdForShopItem(item.GetTemplate(), () =>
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
