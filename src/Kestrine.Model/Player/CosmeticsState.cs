/*
 * Holds the player's looks and preferences: the visuals in use, unlocked calling cards and emojis,
 * a track skin for a genre, switches for play, the name, and textures with their paths and last
 * use. Most cosmetics are plain references to templates, while calling cards are wrapped in a
 * record with a level.
 */
namespace Kestrine.Model.Player;

[Record]
public partial class PlayerVisualsTO : TesselItem
{
    [F(1)] public CallingCardTO? callingCard;
    [F(2)] public partial LiveOpsProfileIconTemplate? profileIcon { get; set; }
    [F(4)] public partial LiveOpsSeasonTemplate? premiumSeason { get; set; }
}

[Record]
public partial class CallingCardsTO : TesselItem
{
    [F(1)] public List<CallingCardTO> unlockedCallingCards;
}

[Record]
public partial class CallingCardTO : TesselItem
{
    [F(1)] public partial CallingCardTemplate? template { get; set; }
    /// <summary>
    /// The level belongs to the player's card and not to its template, so CallingCardsTO lists
    /// these records where EmojisTO can list templates.
    /// </summary>
    [F(2)] public int seasonLevel;
}

[Record]
public partial class EmojisTO : TesselItem
{
    [F(1)] public partial List<EmojiTemplate> unlockedEmojis { get; set; }
}

[Record]
public partial class SkinSetToGenreTO : TesselItem
{
    [F(1)] public partial SongGenreTemplate? genre { get; set; }
    [F(2)] public partial LiveOpsTrackSkinTemplate? skin { get; set; }
}

[Record]
public partial class PlayerCustomisationsTO : TesselItem
{
    /// <summary>
    /// Stored in the negative, so the default of false leaves shuffling on, whereas the two
    /// switches below start as off.
    /// </summary>
    [F(2)] public bool AutoShuffleDisabled;
    [F(3)] public bool AccuracyModeEnabled;
    [F(4)] public bool AccuracyTextEnabled;
}

[Record]
public partial class PlayerNameChangeTO : TesselItem
{
    [F(1)] public partial DateTime lastTimeChanged { get; set; }
}

[Record]
public partial class PlayerNameTO : TesselItem
{
    [F(1)] public string name;
    [F(2)] public int uid;
}

[Record]
public partial class TextureRendererTO : TesselItem
{
    [F(1)] public List<TextureRendererTextureTO> Textures;
}

[Record]
public partial class TextureRendererTextureTO : TesselItem
{
    [F(1, Always)] public string id;
    [F(2)] public string path;
    [F(3)] public partial DateTime lastUsedDate { get; set; }
    [F(4)] public int size;
    [F(5)] public int version;
}
