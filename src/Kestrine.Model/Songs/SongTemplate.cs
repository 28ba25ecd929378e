/*
 * Describes a song and the records that hang on it, such as its artist, meta data and promo
 * images. SongTemplate is the centre: beatmaps point to it, and it points on to tags, groups,
 * assets and catalogue data. Its LegalState and sku decide whether its beatmaps are in the game.
 */
namespace Kestrine.Model.Songs;

public enum BeatTimeFrequencyType : byte { None, EveryQuaterBeat, EveryHalfBeat, EveryFullBeat, EveryDoubleBeat }

public enum SongContentState : byte { Placeholder, Master }

/// <summary>
/// Development is the zero value, so a song whose state was never set doesn't count as approved.
/// </summary>
public enum LegalState : byte { Development, Approved, Internal }

/// <summary>A song, with its tempo, colours, cover and audio.</summary>
[Record]
public partial class SongTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    /// <summary>
    /// A beat lasts 60 / BPM seconds, so 120 gives 0.5 seconds.
    /// </summary>
    [F(5, Always)] public float BPM;
    [F(7)] public SongWeightingScore[] weightingTags;
    [F(19)] public partial VantorAsset? CoverArtAsset { get; set; }
    /// <summary>
    /// A new song starts with 4 here, whereas number fields without an initialiser start at 0.
    /// </summary>
    [F(22, Always)] public int TimeSignature = 4;
    [F(39)] public string BaseColor;
    [F(40)] public string DarkColor;
    [F(45)] public GradientTO? ColorGradient;
    [F(50)] public partial SongTag[] GenreTags { get; set; }
    [F(53)] public WwiseSwitch? WwiseSwitch;
    [F(56)] public string CheckpointOutlineColour;
    [F(60)] public GradientTO? ColorGradientInGame;
    [F(61, Repeated)] public SongStreakColorTemplate[] StreakConfig;
    [F(62)] public string TrackIntensityGlow;
    [F(63)] public string VFXColor;
    [F(64)] public string VFXAlternativeColor;
    [F(66)] public string BibleId;
    [F(67, Always)] public string idLabel;
    [F(68)] public string ISRC;
    /// <summary>
    /// IsApproved accepts only Approved; Internal is turned down just like Development.
    /// </summary>
    [F(69)] public LegalState LegalState;
    /// <summary>
    /// The beatmap lists don't look at this: an approved song is listed even as a Placeholder.
    /// </summary>
    [F(71)] public SongContentState SongContentState;
    [F(72)] public string LegalAttribution;
    /// <summary>
    /// Counted in beats, so its length in time depends on BPM: 4 beats at 120 BPM last 2 seconds.
    /// </summary>
    [F(74)] public float SilentBeats;
    [F(75)] public uint MusicFileSourceID;
    [F(76)] public partial Translation? SongTitleLoc { get; set; }
    [F(77)] public partial Translation? SongArtistLoc { get; set; }
    [F(79)] public partial SongDataTemplate? MusicKitData { get; set; }
    [F(80)] public partial SongGroup[] Groups { get; set; }
    [F(81)] public BeatTimeFrequencyType HoldHapticTypeOverride;
    [F(82)] public BeatTimeFrequencyType HoldScoringBeatTypeOverride;
    /// <summary>
    /// Isn't consulted when the beatmap lists are built, so a song in a ban group is still listed.
    /// </summary>
    [F(83)] public partial SongBanGroup? banGroup { get; set; }
    [F(84)] public partial SongMetaTemplate? SongMeta { get; set; }
    /// <summary>
    /// Compared by id with the edition in SongConfigSettings. If that edition has id 2, only songs
    /// with sku id 2 pass; without an edition, the sku doesn't matter.
    /// </summary>
    [F(85)] public partial GameSKU? sku { get; set; }
    [F(86)] public partial VantorAsset? audioAsset { get; set; }
    [F(87)] public partial SongArtistTemplate? artist { get; set; }
    [F(90)] public int TrackGlow;
    [F(91)] public partial SongSelectionWeighting? SelectionWeighting { get; set; }
}

[Record]
public partial class SongMetaTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
}

[Record]
public partial class SongArtistTemplate : TesselItem
{
    [F(1, Always)] public string id;
    [F(2)] public partial Translation[] trivia { get; set; }
    [F(3)] public bool albumArtSuitableForLoadingScreen;
    [F(4)] public SongArtistPromoImageTemplate[] promoImages;
}

[Record]
public partial class SongArtistPromoImageTemplate : TesselItem
{
    [F(1)] public partial VantorAsset? image { get; set; }
    [F(2)] public bool suitableForLoadingScreen;
}

[Record]
public partial class SongPaintingTemplate : TesselItem
{
    [F(1)] public int maxSongs;
    [F(3), Unread] public partial TimeSpan refillTimeOfDay { get; set; }
}
