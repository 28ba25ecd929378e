/*
 * Registers services with dependency injection, so that the play commands can have them injected.
 */
namespace Kestrine.Rules.Play;

static class PlayRules
{
    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<CacheScoreTypeNames>();
        bindings.Bind<UserActiveRhythmGame>();
        bindings.Bind<UserGrades>();
        bindings.Bind<PlayAnalytics>();
    }
}
