namespace Kestrine.Automation.Setup;

/// <summary>A test as it stands in its file.</summary>
/// <param name="FeaturePath">Of the file.</param>
/// <param name="FeatureRelativePath">The same below the features: "menus/shop.feature".</param>
/// <param name="Context">None when its file can't be read so far: then it stands for all that the file should hold.</param>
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

    /// <summary>Its steps, from when it is going to be played. None when they can't be made.</summary>
    public TrialwickScenarioStep? Scenario { get; set; }
    public bool RequiresUserInput => Scenario?.RequiresUserInput == true;
}
