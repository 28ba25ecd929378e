using Kestrine.Model.Scaling;

namespace Kestrine.Game.Configuration;

/// <summary>
/// Finds the quality level for a device: by its model, then by its graphics chip, then by the first group that it belongs to.
/// </summary>
public sealed class PlatformScaling(ScalingConfig config, IDeviceFacts facts, (int Width, int Height) screen)
{
    const string DefaultLevel = "Default";

    public ScalingLevel? Find(string id) => config.levels.FirstOrDefault(level => level.id == id);

    public ScalingLevel? CalculateQualityLevel()
    {
        if (facts.Model != "" && config.devices.FirstOrDefault(device => device.level != null
            && IsNamed(facts.Model, device.idLabel)) is { } device) return device.level;
        if (facts.GraphicsName != "" && config.graphicsChipsets.FirstOrDefault(chip => chip.level != null
            && IsNamed(facts.GraphicsName, chip.idLabel)) is { } chip) return chip.level;
        return config.groups.OrderBy(static group => group.priority).FirstOrDefault(
            group => group.level != null && group.requirements.All(IsMet))?.level ?? Find(DefaultLevel);
    }

    /// <summary>A star stands for any end, or for any beginning.</summary>
    internal static bool IsNamed(string name, string pattern) =>
        pattern.EndsWith('*') ? name.StartsWith(pattern[..^1], StringComparison.Ordinal)
        : pattern.StartsWith('*') ? name.EndsWith(pattern[1..], StringComparison.Ordinal)
        : name == pattern;

    /// <summary>What a requirement leaves empty is met. Those that only phones can answer are not.</summary>
    internal bool IsMet(ScalingRequirement requirement) => requirement switch
    {
        MemoryRequirement memory =>
            facts.MemoryMegabytes >= memory.minimumSystemMemoryMb && facts.GraphicsMemoryMegabytes >= memory.minimumGpuMemoryMb,
        ResolutionRequirement size => Math.Max(screen.Width, screen.Height) >= Math.Max(size.minimumWidth, size.minimumHeight)
            && Math.Min(screen.Width, screen.Height) >= Math.Min(size.minimumWidth, size.minimumHeight),
        GpuRequirement chip => facts.GraphicsName.Contains(chip.gpuName, StringComparison.OrdinalIgnoreCase),
        DeviceRequirement device =>
            facts.Model.Contains(device.modelName, StringComparison.OrdinalIgnoreCase)
                && device.deviceType is DeviceType.None or DeviceType.Desktop,
        _ => false,
    };
}
