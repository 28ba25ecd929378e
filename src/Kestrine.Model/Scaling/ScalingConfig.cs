/*
 * Describes the graphics settings for different devices. A ScalingLevel is a set of modules, each
 * of which holds the settings for one area, such as resolution or textures. Three kinds of records
 * lead to a level: a DeviceTemplate, a GraphicsChipsetTemplate and a ScalingGroup, which adds a
 * priority and a list of requirements. Modules and requirements are two families with separate
 * Kind numbers, so 3 is GeometryScalingModule in one and PlatformRequirement in the other.
 */
namespace Kestrine.Model.Scaling;

public enum DeviceType { None, Handheld, Desktop, Console }

/// <summary>
/// The numbers follow the order of declaration, so Metal (4) ranks above OpenGlEs31 (3). A member
/// inserted in the middle would shift those after it.
/// </summary>
public enum ShaderLevel { None, OpenGlEs20, OpenGlEs30, OpenGlEs31, Metal }

/// <summary>
/// Has no None, unlike ShaderLevel, so a field that was never set reads as OpenGlEs20. Metal is 3
/// here but 4 in ShaderLevel, so don't cast between the two.
/// </summary>
public enum GraphicsApi { OpenGlEs20, OpenGlEs30, Vulkan, Metal }

public enum PbrLod : byte { Low, Medium, High, Ultra }

public enum Lod { One, Two, Three, Four }

/// <summary>
/// The numbers are positions, not rates: Sixty is 1, so a cast to int doesn't give frames per
/// second.
/// </summary>
public enum RefreshRate { Thirty, Sixty, OneHunderedAndTwenty }

public enum BlendWeightCount { One, Two, Four }

public enum AASampleCount { Off, Two, Four, Eight }

[Kind(3)]
public partial class GeometryScalingModule : ScalingModule
{
    [F(1)] public float lodBias;
    /// <summary>
    /// Without the initializer, a new module would start with One, the enum's zero value.
    /// </summary>
    [F(2)] public BlendWeightCount blendWeights = BlendWeightCount.Four;
}

[Kind(4)]
public partial class ParticleScalingModule : ScalingModule
{
    [F(1)] public int particleRayCastBudget;
}

[Kind(5)]
public partial class RefreshRateScalingModule : ScalingModule
{
    [F(2)] public RefreshRate fps;
    /// <summary>
    /// ZigZag encoding maps 0, -1, 1 to 0, 1, 2, which keeps the default of -1 as short as a small
    /// positive number.
    /// </summary>
    [F(3, ZigZag)] public int vSyncCount = -1;
}

[Kind(6)]
public partial class ResolutionScalingModule : ScalingModule
{
    [F(1)] public float scale;
    [F(2)] public int preferredDpi;
    [F(3)] public int maxWidth;
    [F(4)] public int maxHeight;
}

[Kind(7)]
public partial class ShaderScalingModule : ScalingModule
{
    /// <summary>
    /// A plain number, while LodScalingModule uses the enum Lod and PbrShaderScalingModule uses
    /// PbrLod.
    /// </summary>
    [F(1)] public int LOD;
    [F(2)] public string enabledKeywords;
    [F(3)] public string disabledKeywords;
    [F(4)] public int MaxLights;
}

[Kind(8)]
public partial class TextureScalingModule : ScalingModule
{
    [F(1)] public bool anisoFilteringEnabled;
    [F(2)] public int largestMipToUse;
}

[Kind(9)]
public partial class AntiAliasingScalingModule : ScalingModule
{
    [F(1)] public AASampleCount sampleCount;
}

[Kind(10)]
public partial class LodScalingModule : ScalingModule
{
    [F(2)] public Lod lodLevel;
}

[Kind(11)]
public partial class PbrShaderScalingModule : ScalingModule
{
    /// <summary>
    /// Inside this class, the name Lod means this field and hides the enum Lod.
    /// </summary>
    [F(1, Always)] public PbrLod Lod;
    [F(2, Always)] public int MaxLights;
}

[Kind(3)]
public partial class PlatformRequirement : ScalingRequirement
{
    [F(2)] public Platform platform;
}

[Kind(4)]
public partial class MemoryRequirement : ScalingRequirement
{
    [F(1)] public int minimumSystemMemoryMb;
    [F(2)] public int minimumGpuMemoryMb;
}

[Kind(5)]
public partial class GpuRequirement : ScalingRequirement
{
    [F(1)] public string gpuName;
    [F(2)] public string gpuVendor;
    [F(3)] public GraphicsApi graphicsApi;
    [F(4)] public ShaderLevel minimumShaderLevel;
}

[Kind(6)]
public partial class DeviceRequirement : ScalingRequirement
{
    [F(1)] public string modelName;
    [F(2)] public DeviceType deviceType;
}

[Kind(7)]
public partial class ResolutionRequirement : ScalingRequirement
{
    [F(1)] public int minimumWidth;
    [F(2)] public int minimumHeight;
}

/// <summary>Defines the graphics quality for each group of devices.</summary>
[Database]
public partial class ScalingConfig : TesselDatabase
{
    [F(1)] public string version;
    [Table(2, Repeated)] public ScalingLevel[] levels;
    [Table(3, Repeated)] public ScalingGroup[] groups;
    [Table(4)] public DeviceTemplate[] devices;
    [Table(5)] public GraphicsChipsetTemplate[] graphicsChipsets;
}

[Record]
public partial class DeviceTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public Platform platform;
    [F(4)] public partial ScalingLevel? level { get; set; }
}

[Record]
public partial class GraphicsChipsetTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public partial ScalingLevel? level { get; set; }
}

[Record]
public partial class ScalingGroup : TesselItem
{
    [F(1, Always)] public string id;
    [F(2)] public int priority;
    [F(3, Repeated)] public ScalingRequirement[] requirements;
    [F(4)] public partial ScalingLevel? level { get; set; }
}

[Record]
public partial class ScalingLevel : TesselItem
{
    [F(1, Always)] public string id;
    /// <summary>
    /// Holds several modules despite the singular name. The array itself doesn't prevent two
    /// modules of one kind, or guarantee that a kind is present.
    /// </summary>
    [F(2, Repeated)] public ScalingModule[] module;
}

[Family]
public partial class ScalingModule : TesselItem;

[Family]
public partial class ScalingRequirement : TesselItem;

/// <summary>
/// Distinct from Kestrine.Model.App.Platform, which the gateway's header uses. Inside this
/// namespace, the plain name Platform means this enum.
/// </summary>
public enum Platform { Android, iOS, Other }
