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
    }

    public static void Bind(IMorvicDiBindings bindings)
    {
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
    }
}
