namespace Kestrine.Rules.Session;

/// <summary>All commands of the game. Each feature names its own.</summary>
static class MorvicCommandsRegistrar
{
    public static void RegisterTo(CommandsRegistry registry)
    {
        SessionRules.Register(registry);
        RewardsRules.Register(registry);
        ConditionsRules.Register(registry);
        FeaturesRules.Register(registry);
        SongsRules.Register(registry);
        PlayRules.Register(registry);
        PlayerRules.Register(registry);
        CosmeticsRules.Register(registry);
        BoxesRules.Register(registry);
        ShopRules.Register(registry);
        SeasonsRules.Register(registry);
        LiveOpsRules.Register(registry);
        AdsRules.Register(registry);
        CheatsRules.Register(registry);
    }
}
