/*
 * Checks how app, login, session and scene contexts build on each other and how a pause of the app
 * leads to a restart. The constructor provides the setup template: its app installer binds a
 * Service, and its session installer gets that object injected and binds it again under an id. The
 * first test creates contexts, compares what they resolve and destroys them. The second drives the
 * pause detection through its debug methods and records the signals it dispatches.
 */
using Vantor.Templates;

namespace Quillon.Hosting.Tests.Contexts;

public sealed class ContextChainTests : EngineTest
{
    class Service;

    class TestAppInstaller : DiVantorInstaller
    {
        public override void InstallTo(DiVantorContainer container) => container.Bind<Service>();
    }

    /// <summary>
    /// The first test creates two sessions, one after the other, and the interface lets the
    /// installer be injected repeatedly.
    /// </summary>
    class TestSessionInstaller : DiVantorInstaller, IMultipleInjectable
    {
        [Inject] readonly Service service = null!;
        public override void InstallTo(DiVantorContainer container) => container.BindWithId<Service>("session").FromInstance(service);
    }

    public ContextChainTests()
    {
        // Loads the component's assembly, since templates only know the components of loaded assemblies. The name below is a constant:
        // using it doesn't load the assembly.
        Assert.NotNull(typeof(AppLifeCycleSetup).Assembly);
        Assets.Provide(AppLifeCycleSetup.RESOURCE_NAME, Template.Parse(AppLifeCycleSetup.RESOURCE_NAME, """
            <Template id="AppLifecycleSetup">
              <AppLifeCycleSetup AppInstaller="#App" SessionInstaller="#Session"/>
              <TestAppInstaller id="App"/>
              <TestSessionInstaller id="Session"/>
            </Template>
            """));
    }

    [Fact]
    public void A_context_resolves_the_bindings_of_its_parents()
    {
        // The test creates no app context itself, yet AppContext.Instance is available below.
        var login = LoginContext.Create();
        var session = SessionContext.Create();
        var menu = GameSceneContext.Create("FrontEnd");
        var play = GameSceneContext.Create("RhythmGame");

        Assert.False(BootstrapContext.Exists);
        // The scene finds the id through its session, and the object behind it is the app's own
        // Service.
        Assert.Same(AppContext.Instance.Container.Resolve<Service>(), play.Container.Resolve<Service>("session"));
        Assert.IsType<VantorAppCoroutineRunner>(login.Container.Resolve<ICoroutineRunner>());
        Assert.IsType<VantorSceneCoroutineRunner>(play.Container.Resolve<ICoroutineRunner>());
        // The nearest binding wins: a scene has its own runner for ICoroutineRunner, so the
        // session's is reached through its concrete type.
        Assert.Same(session.Container.Resolve<ICoroutineRunner>(), menu.Container.Resolve<SessionCoroutineRunner>());
        Assert.True(DiSceneContext.Current == play);
        Assert.Throws<InvalidOperationException>(() => SessionContext.Create());

        menu.Object.Destroy();
        play.Object.Destroy();
        session.Object.Destroy();
        // Lets the destruction of the objects take effect before the checks.
        Frames();
        Assert.False(SessionContext.Exists || DiSceneContext.Exists);
        // A scene context needs a session, which has just been destroyed.
        Assert.Throws<InvalidOperationException>(() => GameSceneContext.Create("FrontEnd"));
        Assert.NotSame(session, SessionContext.Create());
    }

    [Fact]
    public void A_restart_is_requested_when_the_app_resumes_after_a_long_pause()
    {
        List<string> heard = [];
        Signal<PauseResumeOrRestartEvent> pauses = new();
        Signal<RestartEvent> restarts = new();
        pauses.Add(pause => heard.Add($"{pause.Action} {pause.TimeTaken.TotalHours:0}"));
        restarts.Add(_ => heard.Add("restart"));
        AppContext.Instance.Container.Bind<Signal<PauseResumeOrRestartEvent>>().FromInstance(pauses);
        AppContext.Instance.Container.Bind<Signal<RestartEvent>>().FromInstance(restarts);
        var detection = new SceneObject().Add<AppPauseResumeRestartDetection>();
        // Comes after both signals are bound, since the component gets them from the container.
        AppContext.Instance.Container.Inject(detection);

        // With the initial setting, this simulated pause of 5 hours ends in a plain resume. After
        // the limit is set to one hour, the same call reports a pause of 1 hour and restarts.
        detection.DebugDispatchRestarting();
        detection.RestartAfterDuration = TimeSpan.FromHours(1);
        detection.DebugSetPaused(true);
        // A repeated pause is ignored, so there is one "Paused 0" for both calls.
        detection.DebugSetPaused(true);
        detection.DebugSetPaused(false);
        detection.DebugDispatchRestarting();
        Assert.Equal(["Paused 0", "Resumed 5", "Paused 0", "Resumed 0", "Paused 0", "Restarting 1", "restart"], heard);

        heard.Clear();
        // The request holds for one resume: the first round restarts after a pause of almost no
        // time, the second resumes normally.
        detection.SetToForceRestartOnResume();
        for (var i = 0; i < 2; i++)
        {
            detection.DebugSetPaused(true);
            detection.DebugSetPaused(false);
        }
        Assert.Equal(["Paused 0", "Restarting 0", "restart", "Paused 0", "Resumed 0"], heard);
    }
}
