namespace Kestrine.Rules.Cosmetics;

/// <summary>Binds this folder's systems. Its sub-profiles are bound together with all others, since their order matters.</summary>
static class CosmeticsRules
{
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
