/*
 * Defines the steps of a transaction that concern cosmetics, songs and grades, such as a reward,
 * an unlock or a removal. The steps derive from BaseTransactionStepTO and carry only data. Their
 * Kind numbers tell them apart, so a new step needs a number that no other step of that base uses.
 */
namespace Kestrine.Model.Player;

public enum CosmeticType : byte { Invalid, Emoji, CallingCard, ProfileIcon, TrackSkin }

[Kind(2)]
public partial class CosmeticRewardTransactionStepTO : BaseTransactionStepTO
{
    /// <summary>
    /// There is one nullable reference for each cosmetic type except Invalid. No field says which
    /// of them is set, so readers have to check them for null.
    /// </summary>
    [F(1)] public partial CallingCardTemplate? callingCard { get; set; }
    [F(2)] public partial EmojiTemplate? emoji { get; set; }
    [F(3)] public partial LiveOpsTrackSkinTemplate? trackSkin { get; set; }
    [F(4)] public partial LiveOpsProfileIconTemplate? profileIcon { get; set; }
    [F(5)] public CosmeticGachaBoxRewardTemplate? cosmeticGachaBoxRewardTemplate;
}

[Kind(7)]
public partial class GradeAchievedTransactionStepTO : BaseTransactionStepTO
{
    [F(1)] public partial BeatmapTemplate? song { get; set; }
    [F(2)] public partial Grade? grade { get; set; }
    /// <summary>
    /// Can be null, so a comparison with grade must allow for that. Compare by rank, where the
    /// worst grade has the smallest number: going from rank 2 to rank 3 is an improvement.
    /// </summary>
    [F(5)] public partial Grade? oldGrade { get; set; }
    [F(6)] public bool isPerfectGrade;
}

[Kind(8)]
public partial class SongAddedTransactionStepTO : BaseTransactionStepTO
{
    [F(1)] public partial BeatmapTemplate? song { get; set; }
    [F(2)] public partial GachaBoxVisual? openingVisual { get; set; }
}

[Kind(11)]
public partial class FeaturedSongTransactionStepTO : BaseTransactionStepTO
{
    /// <summary>
    /// One step can carry several songs here, unlike SongAddedTransactionStepTO, which has a single
    /// one.
    /// </summary>
    [F(2, Repeated)] public partial BeatmapTemplate[] reward { get; set; }
}

[Kind(13)]
public partial class SongRemovedTransactionStepTO : BaseTransactionStepTO
{
    [F(1)] public partial BeatmapTemplate? song { get; set; }
}

[Kind(18)]
public partial class EmojiUnlockedTransactionStepTO : BaseTransactionStepTO
{
    [F(1)] public partial EmojiTemplate? emoji { get; set; }
}

[Kind(19)]
public partial class CallingCardUnlockedTransactionStepTO : BaseTransactionStepTO
{
    [F(1)] public partial CallingCardTemplate? callingCard { get; set; }
}

[Kind(25)]
public partial class TrackSkinUnlockedTransactionStepTO : BaseTransactionStepTO
{
    [F(1)] public partial LiveOpsTrackSkinTemplate? trackSkin { get; set; }
}

[Kind(26)]
public partial class ProfileIconUnlockedTransactionStepTO : BaseTransactionStepTO
{
    [F(1)] public partial LiveOpsProfileIconTemplate? profileIcon { get; set; }
}

[Kind(27)]
public partial class CosmeticRemovedTransactionStepTO : BaseTransactionStepTO
{
    /// <summary>
    /// This is a bare id and not a template as in the unlock steps, so it has to be read together
    /// with cosmeticType, which says what kind of cosmetic it identifies.
    /// </summary>
    [F(1)] public uint cosmeticId;
    [F(2)] public CosmeticType cosmeticType;
}

[Kind(28)]
public partial class SongsDisabledTransactionStepTO : BaseTransactionStepTO
{
    /// <summary>
    /// SongsReenabledTransactionStepTO is the counterpart, with a list of the same form.
    /// </summary>
    [F(1)] public partial List<BeatmapTemplate> songs { get; set; }
}

[Kind(29)]
public partial class SongsReenabledTransactionStepTO : BaseTransactionStepTO
{
    [F(1)] public partial List<BeatmapTemplate> songs { get; set; }
}
