namespace Quillon.Hosting.Performance;

public static class RecorderContants
{
    /// <summary>About 17 seconds of frames.</summary>
    public const int DefaultBucketSize = 1024;
    public const int DefaultEventCount = 64;
    public const int DefaultPort = 443;

    /// <summary>Who collects the reports. Empty for nobody, as on a machine without a server.</summary>
    public static string DefaultHost { get; set; } = "";
}
