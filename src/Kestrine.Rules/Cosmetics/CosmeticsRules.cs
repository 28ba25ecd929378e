namespace Kestrine.Rules.Cosmetics;

/// <summary>The systems of this folder. Its sub-profiles stand in the list of them all, whose order binds.</summary>
static class CosmeticsRules
{
    public static void Register(CommandsRegistry registry)
    {
        registry.Register<ClaimCosmeticRemovalReward_MorvicAudit, ClaimCosmeticRemovalReward_MorvicAuditCmd>();
        registry.Register<SetCallingCard_MorvicAudit, SetCallingCard_MorvicAuditCmd>();
        registry.Register<SetProfileIcon_MorvicAudit, SetProfileIcon_MorvicAuditCmd>();
        registry.Register<SetGlobalTrackSkin_MorvicAudit, SetGlobalTrackSkin_MorvicAuditCmd>();
        registry.Register<SetPlayerCustomisation_MorvicAudit, SetPlayerCustomisation_MorvicAuditCmd>();
    }

    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<UserEmojis>();
        bindings.Bind<UserCallingCards>();
        bindings.Bind<UserPlayerVisuals>();
        bindings.Bind<UserPlayerCustomisations>();
        bindings.Bind<EmojiSystem>();
        bindings.Bind<CallingCardSystem>();
        bindings.Bind<ProfileIconsSystem>();
        bindings.Bind<TrackSkinSystem>();
        bindings.Bind<CosmeticRewardsSystem>();
        bindings.Bind<CosmeticRemovalSystem>();
    }
}
