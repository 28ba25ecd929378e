/*
 * Describes emojis in two forms: EmojiTemplate, which is drawn by a prefab, and
 * LiveOpsEmojiTemplate, which plays an animation from a LiveOpsEmojiSpineTemplate. Both point to
 * an EmojiSet and carry reward tags. LiveOpsEmojiConfig is the database of the second form and
 * holds the emojis and their spines in separate tables, while the two settings classes select
 * emojis by pointing to templates.
 */
namespace Kestrine.Model.Cosmetics;

[Record]
public partial class EmojiTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public partial VantorAsset? prefab { get; set; }
    [F(3, Always)] public string idLabel;
    [F(5)] public partial EmojiSet? set { get; set; }
    /// <summary>
    /// CosmeticSettings.fallbackRewardTags picks replacements by these tags, so adding a tag can
    /// make the emoji a substitute for a cosmetic that can no longer be given.
    /// </summary>
    [F(6)] public partial List<CosmeticRewardTag> rewardTags { get; set; }
}

[Record]
public partial class EmojiSet : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public partial Translation? TitleLoc { get; set; }
    [F(4)] public int SortOrder;
    [F(5), Unread] public string TagColour;
}

[Record]
public partial class EmojiSettings : TesselItem
{
    [F(2, OnlyRepeated)] public partial EmojiTemplate[] StartingEmojis { get; set; }
    [F(3, OnlyRepeated)] public partial EmojiTemplate[] EmojisToDisplayInCollection { get; set; }
    [F(4)] public partial EmojiSet? DefaultSet { get; set; }
}

[Database]
public partial class LiveOpsEmojiConfig : TesselDatabase
{
    [Table(1)] public LiveOpsEmojiTemplate[] LiveOpsEmojis;
    [Table(2)] public LiveOpsEmojiSpineTemplate[] LiveOpsEmojiSpines;
    [F(100)] public string version;
    [F(101)] public LiveOpsEmojiSettings? Settings;
}

[Record]
public partial class LiveOpsEmojiTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(4)] public string animation;
    [F(5)] public partial EmojiSet? set { get; set; }
    /// <summary>
    /// Emojis can share one entry, and so its files, and still differ in their animation.
    /// </summary>
    [F(8)] public partial LiveOpsEmojiSpineTemplate? emojiSpineTemplate { get; set; }
    [F(9)] public partial List<CosmeticRewardTag> rewardTags { get; set; }
}

[Record]
public partial class LiveOpsEmojiSpineTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public FileDetails? SpriteAtlas;
    [F(3)] public FileDetails? Json;
    [F(4)] public FileDetails? SpriteAtlasTxt;
    [F(5)] public string idLabel;
    [F(6)] public string[] Skins;
}

[Record]
public partial class LiveOpsEmojiSettings : TesselItem
{
    [F(1), Unread] public partial LiveOpsEmojiTemplate[] startingEmojis { get; set; }
    [F(2, OnlyRepeated), Unread] public partial LiveOpsEmojiTemplate[] emojisToDisplayInCollection { get; set; }
}
