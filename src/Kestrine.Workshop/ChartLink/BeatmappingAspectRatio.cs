using Vantor.Platforms;

namespace Kestrine.Workshop.ChartLink;

/// <summary>Gives plays of unfinished charts the shape of most phones, unless the charts' author wants the whole screen.</summary>
public sealed class BeatmappingAspectRatio(DeviceSettings deviceSettings)
{
    /// <summary>Called before the track is laid out. When the play ends, the game uses the whole screen again.</summary>
    [Inject]
    void Init()
    {
        if (!deviceSettings.Developer.DebugSettings_BeatmapDeviceAspectRatio.Value) Engine.Platform.LimitAspect(AspectRange.Of(9, 16));
    }
}
