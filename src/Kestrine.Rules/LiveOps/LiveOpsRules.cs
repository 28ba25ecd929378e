namespace Kestrine.Rules.LiveOps;

static class LiveOpsRules
{
    public static void Register(CommandsRegistry registry)
    {
        registry.Register<LiveOpsEvent_Start_MorvicAudit, LiveOpsEvent_Start_MorvicAuditCmd>();
        registry.Register<LiveOpsEvent_End_MorvicAudit, LiveOpsEvent_End_MorvicAuditCmd>();
        registry.Register<BuyAttemptForLeaderboardEvent_MorvicAudit, BuyAttemptForLeaderboardEvent_MorvicAuditCmd>();
        registry.Register<BuySongForLeaderboardEvent_MorvicAudit, BuySongForLeaderboardEvent_MorvicAuditCmd>();
        registry.Register<BuyTicketForLeaderboardEvent_MorvicAudit, BuyTicketForLeaderboardEvent_MorvicAuditCmd>();
        registry.Register<ClaimLeaderboardEventReward_MorvicAudit, ClaimLeaderboardEventReward_MorvicAuditCmd>();
        registry.Register<SetStatusForLeaderboardEvent_MorvicAudit, SetStatusForLeaderboardEvent_MorvicAuditCmd>();
        registry.Register<BuyLeaderboardEventBundleBox_MorvicAudit, BuyLeaderboardEventBundleBox_MorvicAuditCmd>();
        registry.Register<LiveOpsTotaliserEvent_RefreshBeatmaps_MorvicAudit, LiveOpsTotaliserEvent_RefreshBeatmaps_MorvicAuditCmd>();
        registry.Register<LiveOpsTotaliserEvent_SwapBeatmap_MorvicAudit, LiveOpsTotaliserEvent_SwapBeatmap_MorvicAuditCmd>();
        registry.Register<LiveOpsTotaliserEvent_BoostSongPoints_MorvicAudit, LiveOpsTotaliserEvent_BoostSongPoints_MorvicAuditCmd>();
        registry.Register<LiveOpsTotaliserEvent_ClaimTotaliserReward_MorvicAudit, LiveOpsTotaliserEvent_ClaimTotaliserReward_MorvicAuditCmd>();
        registry.Register<LiveOpsTotaliserEvent_SetTrackSkinForGenre_MorvicAudit, LiveOpsTotaliserEvent_SetTrackSkinForGenre_MorvicAuditCmd>();
        registry.Register<JoinShowdown_MorvicRpcReq, JoinShowdown_MorvicRpcResp, JoinShowdown_MorvicRpcCmd>();
        registry.Register<EndShowdown_MorvicRpcReq, EndShowdown_MorvicRpcResp, EndShowdown_MorvicRpcCmd>();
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
