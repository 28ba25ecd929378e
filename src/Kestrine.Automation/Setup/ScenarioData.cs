namespace Kestrine.Automation.Setup;

/// <summary>A test as it stands in its file.</summary>
/// <param name="FeaturePath">The file's path.</param>
/// <param name="FeatureRelativePath">The file's path below the folder "features": "menus/shop.feature".</param>
/// <param name="Context">Null if the file can't be parsed. Then this stands for all tests in it.</param>
public sealed record ScenarioData(
    string FeaturePath, string FeatureRelativePath, string ScenarioName, int ScenarioFileLine, string[] Tags, ScenarioContext? Context)
{
    public bool IsUnread => Context == null;
    /// <summary>"menus/shop".</summary>
    public string ScenarioRelativePath => FeatureRelativePath.Replace(".feature", "");
    /// <summary>"menus/shop.Buy".</summary>
    public string ScenarioPath => $"{ScenarioRelativePath}.{ScenarioName}";
    public string FeatureName => Path.GetFileNameWithoutExtension(FeaturePath);
    /// <summary>"shop.Buy".</summary>
    public string FullPath => $"{FeatureName}.{ScenarioName}";

    /// <summary>The test's steps. Null until it is about to be played, or if they can't be created.</summary>
    public TrialwickScenarioStep? Scenario { get; set; }
    public bool RequiresUserInput => Scenario?.RequiresUserInput == true;
}
