namespace Kestrine.Rules.Ads;

static class AdsRules
{
    public static void Register(CommandsRegistry registry)
    {
        registry.Register<RefreshBonusCardsSystem_MorvicAudit, RefreshBonusCardsSystem_MorvicAuditCmd>();
        registry.Register<SetHasSeenBonusCardsReward_MorvicAudit, SetHasSeenBonusCardsReward_MorvicAuditCmd>();
        registry.Register<GenerateBonusCardsRewardInProgress_MorvicAudit, GenerateBonusCardsRewardInProgress_MorvicAuditCmd>();
        registry.Register<ExpireBonusCardsSystem_MorvicAudit, ExpireBonusCardsSystem_MorvicAuditCmd>();
        registry.Register<OpenBonusCardsRewardGachaBox_MorvicAudit, OpenBonusCardsRewardGachaBox_MorvicAuditCmd>();
        registry.Register<StartAdWatch_MorvicAudit, StartAdWatch_MorvicAuditCmd>();
        registry.Register<EndAdWatch_MorvicAudit, EndAdWatch_MorvicAuditCmd>();
        registry.Register<OfferAd_MorvicAudit, OfferAd_MorvicAuditCmd>();
        registry.Register<SetActiveVideoAdsProfile_MorvicAudit, SetActiveVideoAdsProfile_MorvicAuditCmd>();
        registry.Register<SetAllowVideoAdsFreeGems_MorvicAudit, SetAllowVideoAdsFreeGems_MorvicAuditCmd>();
        registry.Register<SetVideoAdsConsentGiven_MorvicAudit, SetVideoAdsConsentGiven_MorvicAuditCmd>();
        registry.Register<ClaimVideoAdRewardsOnRestart_MorvicAudit, ClaimVideoAdRewardsOnRestart_MorvicAuditCmd>();
        registry.Register<UpdateEventTotaliserVideoAds_MorvicAudit, UpdateEventTotaliserVideoAds_MorvicAuditCmd>();
        registry.Register<WatchAdTotaliserAd_MorvicAudit, WatchAdTotaliserAd_MorvicAuditCmd>();
        registry.Register<AdTotaliserExpired_MorvicAudit, AdTotaliserExpired_MorvicAuditCmd>();
    }

    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<UserVideoAds>();
        bindings.Bind<VideoAdsProfileSystem>();
        bindings.Bind<UserAdTotaliser>();
        bindings.Bind<AdTotaliserSystem>();
    }
}
