namespace Kestrine.Rules.Boxes;

static class BoxesRules
{
    public static void Register(CommandsRegistry registry)
    {
        registry.Register<StartCountdownOnCampaignGachaBox_MorvicAudit, StartCountdownOnCampaignGachaBox_MorvicAuditCmd>();
        registry.Register<OpenCampaignGachaBox_MorvicAudit, OpenCampaignGachaBox_MorvicAuditCmd>();
        registry.Register<SkipOpeningOfCampaignGachaBox_MorvicAudit, SkipOpeningOfCampaignGachaBox_MorvicAuditCmd>();
        registry.Register<PayToForceOpenCampaignGachaBox_MorvicAudit, PayToForceOpenCampaignGachaBox_MorvicAuditCmd>();
        registry.Register<ContinueWithWishlistBoxOpen_MorvicAudit, ContinueWithWishlistBoxOpen_MorvicAuditCmd>();
        registry.Register<ClaimCards_MorvicAudit, ClaimCards_MorvicAuditCmd>();
        registry.Register<ClaimStarMilestone_MorvicAudit, ClaimStarMilestone_MorvicAuditCmd>();
    }

    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<GachaBoxSystem>();
        bindings.Bind<UserGachaBoxes>();
        bindings.Bind<CardGachaBoxSystem>();
        bindings.Bind<CasesSystem>();
        bindings.Bind<UserCases>();
        bindings.Bind<CampaignGachaBoxesSystem>();
        bindings.Bind<UserCampaignGachaBoxSlots>();
        bindings.Bind<PaidBoxOpening>();
        bindings.Bind<StarMilestonesSystem>();
        bindings.Bind<UserStarMilestones>();
        bindings.Bind<StarMilestoneGachaBoxSystem>();
        bindings.Bind<UserStarMilestoneGachaBoxes>();
        bindings.Bind<TieredGachasSystem>();
    }
}
