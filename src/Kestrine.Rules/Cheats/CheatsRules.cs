/*
 * Links the cheat command's data to the class that executes it.
 */
namespace Kestrine.Rules.Cheats;

static class CheatsRules
{
    public static void Register(CommandsRegistry registry)
    {
        registry.Register<Cheat_MorvicAudit, Cheat_MorvicAuditCmd>();
    }
}
