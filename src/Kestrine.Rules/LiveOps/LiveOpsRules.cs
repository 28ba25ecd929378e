/*
 * Registers types for live events, such as their schedules, handlers and song selection, with the
 * container that supplies them by injection.
 */
namespace Kestrine.Rules.LiveOps;

static class LiveOpsRules
{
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
