/*
 * Describes how the rhythm game looks: the prefabs of its notes, the colours of its feedback and
 * the visuals of streaks. GameplayAssets refers to two prefab sets, standard and deluxe, and
 * Gameplay to one visual template. That template holds streak data for groups of difficulties and
 * a default.
 */
namespace Kestrine.Model.Play;

[Record]
public partial class RhythmGameInteractionPrefabSet : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public partial VantorAsset? tap { get; set; }
    [F(4)] public partial VantorAsset? hold { get; set; }
    [F(5)] public partial VantorAsset? flick { get; set; }
    [F(6)] public partial VantorAsset? holdflick { get; set; }
    [F(7)] public partial VantorAsset? switchhold { get; set; }
    [F(8)] public partial VantorAsset? switchholdflick { get; set; }
    [F(9)] public partial VantorAsset? star { get; set; }
    [F(10)] public partial VantorAsset? totaliserEventTile { get; set; }
}

[Record]
public partial class RhythmGameScoreColourCollection : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    /// <summary>
    /// The colours are integers here, whereas ColourForScoreType and StreakColorTemplate hold
    /// theirs as strings.
    /// </summary>
    [F(3)] public int LaneFeedbackColour;
    [F(4)] public int FeedbackTextColour;
}

[Record]
public partial class RhythmGameVisualTemplate : TesselItem
{
    [F(1, Always)] public string id;
    [F(2)] public GradientTO? defaultBackgroundColor;
    [F(3)] public RhythmGameVisualStreakDataForDifficultyTemplate[] streakDataForDifficulties;
    /// <summary>
    /// Can be null, so a difficulty that no entry of streakDataForDifficulties covers may have no
    /// default either.
    /// </summary>
    [F(4)] public RhythmGameVisualStreakTemplate? defaultRhythmGameVisualStreakTemplate;
}

[Record]
public partial class RhythmGameVisualStreakDataForDifficultyTemplate : TesselItem
{
    /// <summary>
    /// One entry can serve several difficulties, so its streak data needn't be repeated for each.
    /// </summary>
    [F(1)] public partial SongDifficulty[] difficulties { get; set; }
    [F(2)] public RhythmGameVisualStreakTemplate[] streakData;
}

[Record]
public partial class RhythmGameVisualStreakTemplate : TesselItem
{
    [F(1)] public int visualIntensityLevel;
    /// <summary>The index of the song's streak colour to use, starting from 0.</summary>
    [F(2)] public int songColorIndexToUse;
}

[Record]
public partial class StreakColorTemplate : TesselItem
{
    [F(1)] public string BaseColor;
}

[Record]
public partial class StaticTapAndDragModeTemplate : TesselItem;
