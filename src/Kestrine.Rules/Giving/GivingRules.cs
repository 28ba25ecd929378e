namespace Kestrine.Rules.Giving;

static class GivingRules
{
    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<IRewardSystem, RewardSystem>();
        bindings.BindBoth<IUnlockSongProcess, UnlockSongProcess>();
        bindings.Bind<UserDeeplinkRewards>();
        bindings.Bind<DeeplinkRewardSystem>();
        bindings.Bind<ClaimableRewardCmds>();
    }
}
