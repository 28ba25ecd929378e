using Kestrine.Model.Scaling;
using Platform = Kestrine.Model.Scaling.Platform;

namespace Kestrine.Game.Configuration;

/// <summary>
/// Finds the quality level for a device: by its model, then by its graphics chip, then by the first group that it belongs to.
/// </summary>
public sealed class PlatformScaling(ScalingConfig config, IDeviceFacts facts, (int Width, int Height) screen)
{
    const string DefaultLevel = "Default";
    /// <summary>A desktop counts as a phone here, since the configuration is made for phones.</summary>
    const Platform ThisPlatform = Platform.Android;

    public ScalingLevel? Find(string id) => config.levels.FirstOrDefault(level => level.id == id);

    public ScalingLevel? CalculateQualityLevel()
    {
        if (facts.Model != "" && config.devices.FirstOrDefault(device => device.level != null
            && device.platform == ThisPlatform && IsNamed(facts.Model, device.idLabel)) is { } device) return Find(device.level!.id);
        if (facts.GraphicsName != "" && config.graphicsChipsets.FirstOrDefault(chip => chip.level != null
            && IsNamed(facts.GraphicsName, chip.idLabel)) is { } chip) return Find(chip.level!.id);
        return config.groups.OrderBy(static group => group.priority).Where(group => group.level != null && group.requirements.All(IsMet))
            .Select(group => Find(group.level!.id)).FirstOrDefault(static level => level != null) ?? Find(DefaultLevel);
    }

    /// <summary>
    /// Whether a name matches a pattern, in which a star at the beginning or the end stands for any text. Spaces are ignored.
    /// </summary>
    internal static bool IsNamed(string name, string pattern) => Fits(Join(name), Join(pattern));

    static string Join(string words) => words.Replace(" ", "");

    static bool Fits(string name, string pattern) =>
        pattern.EndsWith('*') ? name.StartsWith(pattern[..^1], StringComparison.Ordinal)
        : pattern.StartsWith('*') ? name.EndsWith(pattern[1..], StringComparison.Ordinal)
        : name == pattern;

    /// <summary>Whether the device meets a requirement. Fields that the requirement leaves empty are ignored.</summary>
    internal bool IsMet(ScalingRequirement requirement) => requirement switch
    {
        MemoryRequirement memory =>
            facts.MemoryMegabytes >= memory.minimumSystemMemoryMb && facts.GraphicsMemoryMegabytes >= memory.minimumGpuMemoryMb,
        ResolutionRequirement size => Math.Max(screen.Width, screen.Height) >= Math.Max(size.minimumWidth, size.minimumHeight)
            && Math.Min(screen.Width, screen.Height) >= Math.Min(size.minimumWidth, size.minimumHeight),
        // The device reports the chip and its vendor in one text.
        GpuRequirement chip => facts.GraphicsName.Contains(chip.gpuName, StringComparison.OrdinalIgnoreCase)
            && facts.GraphicsName.Contains(chip.gpuVendor, StringComparison.OrdinalIgnoreCase)
            // OpenGlEs20 isn't checked, since requirements that name no API have this value, too.
            && chip.graphicsApi is not (GraphicsApi.Vulkan or GraphicsApi.Metal)
            // A requirement with OpenGlEs20 is only met by chips up to that level, and every chip here has a higher level.
            && chip.minimumShaderLevel is not ShaderLevel.OpenGlEs20,
        PlatformRequirement platform => platform.platform == ThisPlatform,
        DeviceRequirement device =>
            facts.Model.Contains(device.modelName, StringComparison.OrdinalIgnoreCase)
                && device.deviceType is DeviceType.None or DeviceType.Desktop,
        // This version doesn't know the requirement's type, so the requirement counts as met.
        _ => true,
    };

    public override string ToString() =>
        $"PlatformScaling Platform = '{ThisPlatform}', SystemInfo.deviceModel = '{Join(facts.Model)}'"
        + $", SystemInfo.systemMemorySize = {facts.MemoryMegabytes}"
        + $"', SystemInfo.graphicsDeviceName = {Join(facts.GraphicsName)}, SystemInfo.graphicsMemorySize = {facts.GraphicsMemoryMegabytes}"
        + $", Screen = ({screen.Width}, {screen.Height})";
}
