namespace Kestrine.Rules.Seasons;

static class SeasonsRules
{
    public static void Register(CommandsRegistry registry)
    {
        registry.Register<Season_UpdateSeason_MorvicAudit, Season_UpdateSeason_MorvicAuditCmd>();
        registry.Register<Season_ClaimLevel_MorvicAudit, Season_ClaimLevel_MorvicAuditCmd>();
        registry.Register<Season_BuyLevel_MorvicAudit, Season_BuyLevel_MorvicAuditCmd>();
    }

    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<UserSeasons>();
        bindings.Bind<Season_SeasonCmds>();
    }
}
