/*
 * Registers the services of a run in the container, some by type and others through factory
 * methods of the loaded config. The config then adds its own bindings to the same container.
 */
namespace Kestrine.Automation.Running;

/// <summary>Binds all services of a run. Not the game's own services: steps find those through <see cref="TrialwickResolver"/>.</summary>
public static class TrialwickContextInstaller
{
    public static void InstallBindings(DiContainer container)
    {
        // Loaded once and captured by the factory lambdas below, so all configured services come
        // from the same config object.
        var config = TrialwickConfig.Load();

        // Each service is created on its first use, since a single test needs few of them.
        container.Bind<TrialwickScenarioDefines>().Lazy();
        container.Bind<TrialwickConstDefines>().Lazy();
        // The config decides which logger is made, so code that asks for TrialwickLogger may
        // receive a subclass of it.
        container.Bind<TrialwickLogger>().FromMethodInjected(_ => config.CreateLogger()).Lazy();
        // It subscribes to the fail signal only when it is created, so it must be resolved before
        // a failure that it is to handle.
        container.Bind<TrialwickErrorHandling>().Lazy();
        container.Bind<TrialwickResolver>().Lazy();
        container.Bind<TrialwickTestmoReporter>().Lazy();
        container.Bind<TrialwickValueFactory>().Lazy();
        container.Bind<TrialwickSession>().Lazy();
        container.Bind<ITrialwickCanvasGetter>().FromMethodInjected(_ => config.CreateTrialwickCanvasGetter()).Lazy();
        container.Bind<TrialwickBootstrapper>().FromMethodInjected(_ => config.CreateTrialwickBootstrapper()).Lazy();
        container.Bind<TrialwickDefines>().FromMethodInjected(_ => config.CreateTrialwickGameDefines()).Lazy();
        container.Bind<TrialwickResultUploader>().Lazy();
        container.Bind<TrialwickTestResultsUploader>().Lazy();
        container.Bind<TrialwickConfigMetadataUploader>().Lazy();
        container.Bind<TrialwickLogsUploader>().Lazy();
        container.Bind<TrialwickInputSystem>().FromMethodInjected(_ => config.CreateTrialwickInputSystem()).Lazy();
        container.Bind<TrialwickCallbackController>().Lazy();
        container.Bind<Trialwick>().Lazy();
        container.Bind<TrialwickVisitor>().Lazy();
        container.Bind<TrialwickScenarios>().Lazy();
        container.Bind<TrialwickDialogHelper>().Lazy();
        container.Bind<TrialwickStepSuggestionDefinitionGenerator>()
            .FromMethodInjected(_ => config.CreateStepSuggestionDefinitionGenerator()).Lazy();
        container.Bind<TrialwickStepSuggester>().Lazy();
        container.Bind<TrialwickScreenshotTaker>().Lazy();
        // Senders and listeners find each other by the event type, so a new event needs its own
        // binding here.
        container.Bind<Signal<TrialwickTouchEvent>>().Lazy();
        container.Bind<Signal<TrialwickFailEvent>>().Lazy();
        container.Bind<Signal<TrialwickScenarioEndedEvent>>().Lazy();

        // Runs last, when the bindings above are already registered.
        config.InstallBindings(container);
    }
}
