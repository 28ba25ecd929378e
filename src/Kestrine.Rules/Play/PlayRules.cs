namespace Kestrine.Rules.Play;

static class PlayRules
{
    public static void Register(CommandsRegistry registry)
    {
        registry.Register<RhythmGameIntro_MorvicAudit, RhythmGameIntro_MorvicAuditCmd>();
        registry.Register<RhythmGameStarted_MorvicAudit, RhythmGameStarted_MorvicAuditCmd>();
        registry.Register<RhythmGameEnded_MorvicAudit, RhythmGameEnded_MorvicAuditCmd>();
        registry.Register<ContinueRhythmGame_MorvicAudit, ContinueRhythmGame_MorvicAuditCmd>();
    }

    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<GradingSystem>();
        bindings.Bind<CacheScoreTypeNames>();
        bindings.Bind<UserActiveRhythmGame>();
        bindings.Bind<UserGrades>();
        bindings.Bind<SkillRatingCalculator>();
        bindings.Bind<PlayAnalytics>();
    }
}
