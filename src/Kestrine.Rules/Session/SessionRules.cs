/*
 * Binds services that several features share, such as time, random seeds and analytics. Classes
 * that ask for IMorvicAnalytics get MorvicAnalyticsAsEvents. MorvicDiBindingsInstaller calls this
 * before the other features' Bind methods.
 */
using Kestrine.Rules.Audio;

namespace Kestrine.Rules.Session;

static class SessionRules
{
    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<KestrineTime>();
        bindings.Bind<UserRandoms>();
        bindings.Bind<UserDebugData>();
        bindings.Bind<GlobalLeaderboards>();
        bindings.Bind<SongRemovalSystem>();
        bindings.Bind<IMorvicAnalytics, MorvicAnalyticsAsEvents>();
        bindings.Bind<MorvicLang>();
        bindings.Bind<CounterIntervalSystem>();
        bindings.Bind<AnimationCurveWeightsCache>();
        bindings.Bind<MetaAudioInfoDataProvider>();
    }
}
