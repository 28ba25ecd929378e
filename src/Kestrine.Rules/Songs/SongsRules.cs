namespace Kestrine.Rules.Songs;

static class SongsRules
{
    public static void Register(CommandsRegistry registry)
    {
    }

    public static void Bind(IMorvicDiBindings bindings)
    {
    }
}
