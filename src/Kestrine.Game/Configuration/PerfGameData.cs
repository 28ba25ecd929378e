namespace Kestrine.Game.Configuration;

/// <summary>Data about this run of the game that every performance report contains.</summary>
public sealed class PerfGameData
{
    const string QualityLevel = "qualityLevel";

    public Dictionary<string, string> Data { get; } = new()
    {
        ["build"] = AppConfig.AppVersion,
        ["game"] = "Kestrine",
        ["fullRelease"] = (!DeveloperRun.IsOn).ToString(),
        ["perfSessionId"] = Guid.NewGuid().ToString(),
        ["startupType"] = AppConfig.AppStartup.ToString(),
    };

    /// <summary>Sets the quality level for reports, without the platform in its name.</summary>
    public void SetCurrentQuality(string qualityLevelLabel)
    {
        var label = qualityLevelLabel.ToLowerInvariant();
        Data[QualityLevel] = label switch
        {
            "android_low" or "iphone_low" => "low",
            "android_med" or "iphone_med" => "medium",
            "android_high" or "iphone_high" => "high",
            "android_ultra" or "iphone_ultra" => "ultra",
            _ => label,
        };
    }
}
