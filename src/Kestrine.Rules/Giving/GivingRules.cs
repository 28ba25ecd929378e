namespace Kestrine.Rules.Giving;

static class GivingRules
{
    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<IRewardSystem, RewardSystem>();
        bindings.Bind<UnlockSongProcess>();
        bindings.Bind<UserDeeplinkRewards>();
        bindings.Bind<DeeplinkRewardSystem>();
        bindings.Bind<ClaimableRewardCmds>();
    }
}
