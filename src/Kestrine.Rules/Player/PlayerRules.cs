namespace Kestrine.Rules.Player;

static class PlayerRules
{
    public static void Register(CommandsRegistry registry)
    {
        registry.Register<MarkSeenRooster_MorvicAudit, MarkSeenRooster_MorvicAuditCmd>();
    }

    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<UserRoosters>();
    }
}
