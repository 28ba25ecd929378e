namespace Quillon.Hosting.Performance;

public static class RecorderContants
{
    /// <summary>The initial capacity for measurements, enough for about 17 seconds of frames.</summary>
    public const int DefaultBucketSize = 1024;
    public const int DefaultEventCount = 64;
    public const int DefaultPort = 443;

    /// <summary>The server that collects reports. Empty if there is none.</summary>
    public static string DefaultHost { get; set; } = "";
}
