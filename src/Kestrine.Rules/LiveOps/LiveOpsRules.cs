namespace Kestrine.Rules.LiveOps;

static class LiveOpsRules
{
    public static void Register(CommandsRegistry registry)
    {
        registry.Register<LiveOpsEvent_Start_MorvicAudit, LiveOpsEvent_Start_MorvicAuditCmd>();
        registry.Register<LiveOpsEvent_End_MorvicAudit, LiveOpsEvent_End_MorvicAuditCmd>();
    }

    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<LeaderboardNaming>();
        bindings.Bind<SongSelectionCurator>();
        bindings.Bind<LiveOpsEventTypesMapping>();
        bindings.Bind<LiveOpsEventSchedules>();
        bindings.Bind<LiveOpsEventHandlers>();
        bindings.Bind<ShowdownResults>();
    }
}
