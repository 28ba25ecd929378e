using Kestrine.Automation.GameSteps;
using Vantor.Text;

namespace Kestrine.Automation.Setup;

/// <summary>All that automation learns from the game.</summary>
public abstract class TrialwickConfig
{
    /// <summary>Test data of another game says so in its "metadata.json".</summary>
    public virtual string GameID => "trialwick";
    public TrialwickPrefabConfig PrefabConfig { get; } = new();

    /// <summary>Of these, steps read texts.</summary>
    public virtual IReadOnlyList<Type> TextComponentTypes => [typeof(TextLabel)];
    public abstract TrialwickLogger CreateLogger();
    public abstract TrialwickBootstrapper CreateTrialwickBootstrapper();
    public abstract ITrialwickCanvasGetter CreateTrialwickCanvasGetter();
    public abstract TrialwickInputRecorder CreateGameTrialwickInputRecorder();
    public abstract TrialwickStepSuggestionDefinitionGenerator CreateStepSuggestionDefinitionGenerator();
    public abstract TrialwickDefines CreateTrialwickGameDefines();
    public virtual TrialwickInputSystem CreateTrialwickInputSystem() => new();
    /// <summary>For automation's own dialogs, where it isn't their templates'.</summary>
    public virtual Font? LoadGameFont() => null;
    /// <summary>The game's own services join automation's.</summary>
    public virtual void InstallBindings(DiContainer container) { }

    public static TrialwickConfig Load() => new GameTrialwickConfig();
}

/// <summary>Templates of what automation shows.</summary>
public sealed class TrialwickPrefabConfig
{
    public string RequireUserInputDialogPrefab => "automation/requires_user_input";
    public string FeedbackUI => "automation/feedback";
    public string NextTestInDialogPrefab => "automation/next_test";
    public string TestrunCompleteDialog => "automation/testrun_complete";
}
