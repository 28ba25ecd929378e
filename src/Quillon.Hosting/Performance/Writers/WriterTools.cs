using System.Runtime.InteropServices;

namespace Quillon.Hosting.Performance.Writers;

public interface IWriterTools
{
    Dictionary<string, object> CreateFields(
        string eventType, string eventName, Dictionary<string, string>? gameData, Dictionary<string, string>? customEventData);
}

/// <summary>Adds facts about the machine to each report. Must be created on the main thread, but can be used on any.</summary>
public sealed class WriterTools : IWriterTools
{
    /// <summary>The GLSL version of the game's shaders.</summary>
    public const int ShaderLevel = 330;

    readonly Dictionary<string, object> baseFields;

    public WriterTools()
    {
        var facts = Engine.Platform.Facts;
        baseFields = new()
        {
            ["deviceType"] = "Desktop",
            ["platform"] = OperatingSystem.IsWindows() ? "Windows" : OperatingSystem.IsMacOS() ? "MacOS" : "Linux",
            ["os"] = facts.OperatingSystem,
            ["graphicsDeviceName"] = facts.GraphicsName,
            ["graphicsDeviceVendor"] = "",
            ["graphicsApi"] = "OpenGL",
            ["concurrentRendering"] = false,
            ["shaderLevel"] = ShaderLevel,
            ["model"] = facts.Model,
            ["systemMemorySize"] = facts.MemoryMegabytes,
            ["graphicsMemorySize"] = facts.GraphicsMemoryMegabytes,
            ["processorCount"] = Environment.ProcessorCount,
            ["processorFrequency"] = HostProcessor.Megahertz,
            ["processorType"] = HostProcessor.Name is { Length: > 0 } name ? name : RuntimeInformation.ProcessArchitecture.ToString(),
            ["vantorVersion"] = typeof(Engine).Assembly.GetName().Version?.ToString() ?? "",
        };
    }

    /// <summary>Returns the fields of a report. If two fields have the same name, the value from the later parameter is used.</summary>
    public Dictionary<string, object> CreateFields(
        string eventType, string eventName, Dictionary<string, string>? gameData, Dictionary<string, string>? customEventData)
    {
        Dictionary<string, object> fields = new(baseFields) { ["type"] = eventType, ["event"] = eventName };
        foreach (var (key, value) in gameData ?? []) fields[key] = value;
        foreach (var (key, value) in customEventData ?? []) fields[key] = value;
        return fields;
    }
}
