namespace Kestrine.Automation.Setup;

/// <summary>A test as written in its file.</summary>
/// <param name="FeaturePath">The file's path.</param>
/// <param name="FeatureRelativePath">The file's path below the folder "features": "menus/shop.feature".</param>
/// <param name="Context">Null if the file can't be parsed. The record then stands for all tests in the file.</param>
public sealed record ScenarioData(
    string FeaturePath, string FeatureRelativePath, string ScenarioName, int ScenarioFileLine, string[] Tags, ScenarioContext? Context)
{
    public bool IsUnread => Context == null;
    /// <summary>The file's path without extension, such as "menus/shop".</summary>
    public string ScenarioRelativePath => FeatureRelativePath.Replace(".feature", "");
    /// <summary>The file's path and the test's name, such as "menus/shop.Buy".</summary>
    public string ScenarioPath => $"{ScenarioRelativePath}.{ScenarioName}";
    public string FeatureName => Path.GetFileNameWithoutExtension(FeaturePath);
    /// <summary>The file's name and the test's name, such as "shop.Buy".</summary>
    public string FullPath => $"{FeatureName}.{ScenarioName}";

    /// <summary>The test's steps. Null until the test is about to be played, or if the steps can't be created.</summary>
    public TrialwickScenarioStep? Scenario { get; set; }
    public bool RequiresUserInput => Scenario?.RequiresUserInput == true;
}
