namespace Kestrine.Rules.Seasons;

static class SeasonsRules
{
    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<UserSeasons>();
        bindings.Bind<Season_SeasonCmds>();
    }
}
