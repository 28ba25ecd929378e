namespace Kestrine.Rules.Ads;

static class AdsRules
{
    public static void Register(CommandsRegistry registry)
    {
    }

    public static void Bind(IMorvicDiBindings bindings)
    {
    }
}
