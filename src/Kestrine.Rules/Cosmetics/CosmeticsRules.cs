namespace Kestrine.Rules.Cosmetics;

/// <summary>The systems of this folder. Its sub-profiles stand in the list of them all, whose order binds.</summary>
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
