namespace Kestrine.Rules.Boxes;

static class BoxesRules
{
    public static void Register(CommandsRegistry registry)
    {
    }

    public static void Bind(IMorvicDiBindings bindings)
    {
    }
}
