/*
 * Connects the automation framework to this game. GameTrialwickConfig hands out the game's own
 * implementations of the parts the framework needs, and TrialwickGameDefines supplies the names,
 * addresses and tokens. Steps can have the defines injected, as RestoreAccountStep does to choose
 * between the account service and a local save.
 */
namespace Kestrine.Automation.GameSteps;

/// <summary>
/// Each Create method builds a new object per call and keeps no reference to it, so whoever calls
/// it has to hold on to the result.
/// </summary>
public sealed class GameTrialwickConfig : TrialwickConfig
{
    /// <summary>
    /// A text component of a type that isn't listed here isn't reported to the framework as text.
    /// </summary>
    public override IReadOnlyList<Type> TextComponentTypes => [typeof(TextLabel), typeof(TamberText)];
    public override TrialwickLogger CreateLogger() => new GameTrialwickLogger();
    public override TrialwickBootstrapper CreateTrialwickBootstrapper() => new GameTrialwickBootstrapper();
    public override ITrialwickCanvasGetter CreateTrialwickCanvasGetter() => new GameTrialwickCanvasGetter();
    public override TrialwickInputSystem CreateTrialwickInputSystem() => new GameTrialwickInputSystem();
    public override TrialwickInputRecorder CreateGameTrialwickInputRecorder() => new GameTrialwickInputRecorder();
    /// <summary>
    /// Makes the helpers injectable; GameTrialwickStep relies on this binding for its gameUtils
    /// field.
    /// </summary>
    public override void InstallBindings(DiContainer container) => container.Bind<GameTrialwickUtils>().Lazy();
    public override TrialwickStepSuggestionDefinitionGenerator CreateStepSuggestionDefinitionGenerator() =>
        new GameStepSuggestionDefinitionGenerator();
    public override TrialwickDefines CreateTrialwickGameDefines() => new TrialwickGameDefines();
}

/// <summary>
/// Automation's settings for this game. Addresses and tokens come from environment variables, so that they aren't in the repository.
/// Without an address, nothing leaves this machine.
/// </summary>
public sealed class TrialwickGameDefines : TrialwickDefines
{
    public override string APP_VERSION => Game.Configuration.AppConfig.AppVersion;
    public override string ENVIRONMENT_ENDPOINT => "prod";
    public override string AUTOMATED_TESTING_QWG_TOKEN => Read("TRIALWICK_STORAGE_TOKEN");
    public override string TESTMO_TOKEN => Read("TRIALWICK_TESTMO_TOKEN");
    public override string TESTMO_PROJECT_ID => "1";
    public override string AWS_PROJECT_NAME => "kestrine";
    public override string StorageProxy => Read("TRIALWICK_STORAGE");
    public override string AccountService => Read("TRIALWICK_ACCOUNTS");
    public override string PublicResults => Read("TRIALWICK_RESULTS");
    public override string TestmoUrl => Read("TRIALWICK_TESTMO");

    /// <summary>
    /// An unset variable gives an empty string instead of null, and RestoreAccountStep compares
    /// AccountService with exactly that. The properties call this on each access, so nothing is
    /// cached.
    /// </summary>
    static string Read(string name) => Environment.GetEnvironmentVariable(name) ?? "";
}
