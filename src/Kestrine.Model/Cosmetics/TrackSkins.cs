/*
 * Describes the looks of the track on which songs are played. LiveOpsTrackSkinConfig is the
 * database: its table holds the skins, and its settings point to the starting, default and preview
 * skins. A skin has a fixed field for each common property, and a list of
 * LiveOpsTrackSkinExtensionTemplate for further values, which are found by key.
 */
namespace Kestrine.Model.Cosmetics;

/// <summary>
/// NA is 0, so a skin that sets no laneWrapMode has NA and not Stretch.
/// </summary>
public enum Texture_WrapMode : byte { NA, Stretch, Clamp, Repeat, Mirror }

[Database]
public partial class LiveOpsTrackSkinConfig : TesselDatabase
{
    [Table(1)] public LiveOpsTrackSkinTemplate[] LiveOpsTrackSkins;
    [F(5)] public LiveOpsTrackSkinSettings? TrackSkinSettings;
    [F(100)] public string version;
}

[Record]
public partial class LiveOpsTrackSkinTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    /// <summary>
    /// Most parts of the skin have such a pair of fields, a VantorAsset and a StreamableImage. Both
    /// can be null, so code that reads a part has to allow for either one being absent.
    /// </summary>
    [F(3)] public partial VantorAsset? laneTexture { get; set; }
    [F(4)] public StreamableImage? laneImage;
    [F(5)] public partial VantorAsset? tapZoneTexture { get; set; }
    [F(6)] public StreamableImage? tapZoneImage;
    [F(7)] public partial VantorAsset? perfectLineTexture { get; set; }
    [F(8)] public StreamableImage? perfectLineImage;
    [F(9)] public partial VantorAsset? topBgTexture { get; set; }
    [F(10)] public StreamableImage? topBgImage;
    [F(11)] public bool showSongAlbumArt;
    /// <summary>
    /// This gradient and backgroundStreakGradiant are separate objects, and either can be null
    /// without the other.
    /// </summary>
    [F(13)] public CompactGradientTO? backgroundDefaultGradiant;
    [F(14)] public Texture_WrapMode laneWrapMode;
    [F(15)] public CompactGradientTO? backgroundStreakGradiant;
    [F(16)] public float laneTextureOffset;
    [F(17)] public float laneTextureScale;
    /// <summary>
    /// The colours of the skin are plain ints, not nullable ones, so a colour that was not set
    /// can't be told from one that was set to 0.
    /// </summary>
    [F(18)] public int perfectTxtColor;
    [F(19)] public int trackEqDefaultColor;
    [F(20)] public int trackEqStreakColor;
    [F(21)] public int topEqDefaultColor;
    [F(22)] public int topEqStreakColor;
    [F(23)] public partial VantorAsset? bottomBgTexture { get; set; }
    [F(24)] public StreamableImage? bottomBgImage;
    [F(25)] public partial VantorAsset? perfectIndentTexture { get; set; }
    [F(26)] public StreamableImage? perfectIndentImage;
    [F(27)] public partial VantorAsset? topCircleTexture { get; set; }
    [F(28)] public StreamableImage? topCircleImage;
    [F(29)] public bool topBgAlignsToCircle;
    [F(30)] public float topBgCircleAlignOffset;
    [F(32)] public int vfxColor;
    [F(33)] public partial SongGenreTemplate[] genreLimits { get; set; }
    [F(34)] public SongStreakColorTemplate[] StreakConfig;
    [F(35)] public partial VantorAsset? IconTexture { get; set; }
    [F(36)] public StreamableImage? IconImage;
    [F(38)] public bool perfectBarTintable;
    [F(39)] public partial List<CosmeticRewardTag> rewardTags { get; set; }
    [F(40)] public string name;
    [F(41)] public float topCircleScaleX;
    [F(42)] public float topCircleScaleY;
    [F(43)] public int perfectIndentTintColor;
    [F(44)] public Localisation? localisation;
    [F(45)] public int trackIntensityGlowColor;
    [F(46), Unread] public partial TrackSkinSetTemplate? skinSet { get; set; }
    /// <summary>
    /// Lets a skin carry values that have no field of their own here.
    /// </summary>
    [F(999, Repeated)] public LiveOpsTrackSkinExtensionTemplate[] extensions;
}

[Record]
public partial class LiveOpsTrackSkinExtensionTemplate : TesselItem
{
    /// <summary>
    /// Names the entry. The lists below are separate for each type, so one entry can mix them: two
    /// colours and one factor take two items in colorValues and one in floatValues.
    /// </summary>
    [F(1)] public string Key;
    [F(2)] public int[] intValues;
    [F(3)] public float[] floatValues;
    [F(4)] public bool[] boolValues;
    [F(5)] public partial VantorAsset[] vantorAssets { get; set; }
    [F(6, Repeated)] public StreamableImage[] streamingImages;
    /// <summary>
    /// Kept apart from intValues although both hold ints, so a reader must look for a colour here.
    /// </summary>
    [F(7)] public int[] colorValues;
    [F(8)] public string[] stringValues;
    [F(9, Repeated)] public CompactGradientTO[] gradientValues;
}

[Record]
public partial class LiveOpsTrackSkinSettings : TesselItem
{
    [F(1)] public partial LiveOpsTrackSkinTemplate[] startingTrackSkins { get; set; }
    [F(2)] public partial LiveOpsTrackSkinTemplate? defaultSkin { get; set; }
    [F(3)] public partial LiveOpsTrackSkinTemplate? defaultPreviewSkin { get; set; }
    [F(4)] public partial SongGenreTemplate[] genres { get; set; }
    [F(5)] public RequirementTemplate? unlockRequirement;
    [F(6), Unread] public partial StarMilestoneTemplate? starMilestoneForUnlock { get; set; }
}
