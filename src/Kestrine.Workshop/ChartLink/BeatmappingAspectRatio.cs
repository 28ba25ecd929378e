using Vantor.Platforms;

namespace Kestrine.Workshop.ChartLink;

/// <summary>Shows a chart that is being made in the shape of most phones, unless its author wants the whole screen.</summary>
public sealed class BeatmappingAspectRatio(DeviceSettings deviceSettings)
{
    /// <summary>Called before the track is laid out. The end of the play restores the whole screen.</summary>
    [Inject]
    void Init()
    {
        if (!deviceSettings.Developer.DebugSettings_BeatmapDeviceAspectRatio.Value) Engine.Platform.LimitAspect(AspectRange.Of(9, 16));
    }
}
