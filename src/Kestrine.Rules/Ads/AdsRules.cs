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
    }

    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<UserVideoAds>();
        bindings.Bind<VideoAdsProfileSystem>();
        bindings.Bind<UserAdTotaliser>();
        bindings.Bind<AdTotaliserSystem>();
    }
}
