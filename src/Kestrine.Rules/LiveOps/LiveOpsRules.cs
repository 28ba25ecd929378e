namespace Kestrine.Rules.LiveOps;

static class LiveOpsRules
{
    public static void Register(CommandsRegistry registry)
    {
    }

    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<LeaderboardNaming>();
        bindings.Bind<SongSelectionCurator>();
        bindings.Bind<LiveOpsEventHandlers>();
    }
}
