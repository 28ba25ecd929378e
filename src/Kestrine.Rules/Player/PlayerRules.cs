namespace Kestrine.Rules.Player;

static class PlayerRules
{
    public static void Register(CommandsRegistry registry)
    {
        registry.Register<MarkSeenRooster_MorvicAudit, MarkSeenRooster_MorvicAuditCmd>();
        registry.Register<AddRooster_MorvicAudit, AddRooster_MorvicAuditCmd>();
        registry.Register<MarkSeenDatedRooster_MorvicAudit, MarkSeenDatedRooster_MorvicAuditCmd>();
        registry.Register<MarkSeenStringDatedRooster_MorvicAudit, MarkSeenStringDatedRooster_MorvicAuditCmd>();
        registry.Register<RemoveSeenStringDatedRooster_MorvicAudit, RemoveSeenStringDatedRooster_MorvicAuditCmd>();
        registry.Register<SetFtueFlag_MorvicAudit, SetFtueFlag_MorvicAuditCmd>();
        registry.Register<ModifyFtueCounter_MorvicAudit, ModifyFtueCounter_MorvicAuditCmd>();
        registry.Register<SetPlayerName_MorvicAudit, SetPlayerName_MorvicAuditCmd>();
        registry.Register<DisconnectFacebook_MorvicAudit, DisconnectFacebook_MorvicAuditCmd>();
        registry.Register<SetPlayerName_MorvicRpcReq, SetPlayerName_MorvicRpcResp, SetPlayerName_MorvicRpcCmd>();
        registry.Register<RenamePlayerName_MorvicRpcReq, RenamePlayerName_MorvicRpcResp, RenamePlayerName_MorvicRpcCmd>();
        registry.Register<GetPublicProfile_MorvicRpcReq, GetPublicProfile_MorvicRpcResp, GetPublicProfile_MorvicRpcCmd>();
        registry.Register<UseFacebookProfilePicture_MorvicRpcReq, UseFacebookProfilePicture_MorvicRpcResp, UseFacebookProfilePicture_MorvicRpcCmd>();
        registry.Register<FriendBragReceived_MorvicAudit, FriendBragReceived_MorvicAuditCmd>();
        registry.Register<FriendBragSent_MorvicAudit, FriendBragSent_MorvicAuditCmd>();
        registry.Register<HideBrag_MorvicAudit, HideBrag_MorvicAuditCmd>();
        registry.Register<FriendLeaderboardSynced_MorvicAudit, FriendLeaderboardSynced_MorvicAuditCmd>();
        registry.Register<SetAppleMusicPlaylistId_MorvicAudit, SetAppleMusicPlaylistId_MorvicAuditCmd>();
        registry.Register<ClaimAppleMusicSignup_MorvicAudit, ClaimAppleMusicSignup_MorvicAuditCmd>();
        registry.Register<UpdateAttribution_MorvicAudit, UpdateAttribution_MorvicAuditCmd>();
    }

    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<Profile>();
        bindings.Bind<UserRoosters>();
        bindings.Bind<UserBasicInfo>();
        bindings.Bind<PlayerNamingUtils>();
        bindings.Bind<PlayerNameChangeSystem>();
        bindings.Bind<UserPlayerNameChangeInfo>();
        bindings.Bind<UserFriendBrags>();
        bindings.Bind<UserFtueFlags>();
        bindings.Bind<UserFtueCounters>();
        bindings.Bind<UserMusicKit>();
        bindings.Bind<FrontendStateData>();
        bindings.Bind<PlayerNames>();
    }
}
