using Kestrine.Automation.GameSteps;
using Vantor.Text;

namespace Kestrine.Automation.Setup;

/// <summary>Everything that automation needs to know about the game.</summary>
public abstract class TrialwickConfig
{
    /// <summary>Compared with the id in the "metadata.json" of downloaded test data, which may be for another game.</summary>
    public virtual string GameID => "trialwick";
    public TrialwickPrefabConfig PrefabConfig { get; } = new();

    /// <summary>The components whose texts steps can read.</summary>
    public virtual IReadOnlyList<Type> TextComponentTypes => [typeof(TextLabel)];
    public abstract TrialwickLogger CreateLogger();
    public abstract TrialwickBootstrapper CreateTrialwickBootstrapper();
    public abstract ITrialwickCanvasGetter CreateTrialwickCanvasGetter();
    public abstract TrialwickInputRecorder CreateGameTrialwickInputRecorder();
    public abstract TrialwickStepSuggestionDefinitionGenerator CreateStepSuggestionDefinitionGenerator();
    public abstract TrialwickDefines CreateTrialwickGameDefines();
    public virtual TrialwickInputSystem CreateTrialwickInputSystem() => new();
    /// <summary>Returns the font for automation's own dialogs. Null to keep the fonts of their templates.</summary>
    public virtual Font? LoadGameFont() => null;
    /// <summary>Adds the game's own services to automation's.</summary>
    public virtual void InstallBindings(DiContainer container) { }

    public static TrialwickConfig Load() => new GameTrialwickConfig();
}

/// <summary>The templates of automation's own dialogs.</summary>
public sealed class TrialwickPrefabConfig
{
    public string RequireUserInputDialogPrefab => "automation/requires_user_input";
    public string FeedbackUI => "automation/feedback";
    public string NextTestInDialogPrefab => "automation/next_test";
    public string TestrunCompleteDialog => "automation/testrun_complete";
}
