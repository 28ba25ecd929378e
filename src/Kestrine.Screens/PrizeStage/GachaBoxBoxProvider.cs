namespace Kestrine.Screens.PrizeStage;

/// <summary>Describes a box that is opened on the stage, and its contents.</summary>
public sealed class GachaBoxBoxProvider
{
    readonly IReadOnlyList<BeatmapTemplate>? beatmaps;

    public GachaBoxBoxProvider(GachaBoxTransactionStep step)
    {
        Step = step;
        BoxOpeningVisual = step.BoxOpeningVisual;
    }

    /// <summary>Creates a box for songs that the player got without one.</summary>
    public GachaBoxBoxProvider(BoxOpeningVisual? visual, IReadOnlyList<BeatmapTemplate> beatmaps)
    {
        BoxOpeningVisual = visual;
        this.beatmaps = beatmaps;
    }

    public GachaBoxTransactionStep? Step { get; }
    public BoxOpeningVisual? BoxOpeningVisual { get; }
    /// <summary>The number of stars that the player needed to win the box. Null if it wasn't won with stars.</summary>
    public int? Stars => Step?.ParentTransaction.StarMilestone?.starsRequired;
    /// <summary>Whether the home screen opens after the box, no matter where the box was opened.</summary>
    public bool LeadsHome { get; init; }
    GachaBoxTO? Box => Step?.GachaBox;

    public bool IsWishlistBox => Box.TestIsWishlistBox();
    /// <summary>Whether the player chooses one of the box's songs.</summary>
    public bool IsBeatmapOptions => Box?.beatmapSelection is { beatmapsAreOptions: true };
    /// <summary>Whether the box gives songs from the player's wishlist. False if the player chooses a song themselves.</summary>
    public bool GrantsWishes => IsWishlistBox && !IsBeatmapOptions;
    public List<BeatmapTemplate> BeatmapOptions => IsBeatmapOptions ? Box!.beatmapSelection!.beatmaps : [];
    public CardSelectionTO? CardSelection => Box?.cardSelection;
    public List<CardAndCountTO> CardOptions => CardSelection?.cardOptions ?? [];
    /// <summary>
    /// The seed for everything that is chosen at random while the box is opened, so that the result is the same each time.
    /// </summary>
    public int Seed => CardSelection?.seed ?? Box?.beatmapSelection?.seed ?? 0;
    /// <summary>Whether the box has cards that the player hasn't taken yet.</summary>
    public bool HasUnclaimedCards => Step is { Seen: false } && Box.PopulatedRewardHasUserInteraction();
    public bool HasOptions => Box.PopulatedRewardHasOptions();
    public bool IsWildCard(int option) => Box.PopulatedRewardChoiceIsWildCard(option);
    public CaseTemplate[] GetWildCardChoicesForOption(int option) => Box.GetWildCardChoicesForOption(option) ?? [];

    public IReadOnlyList<BeatmapTemplate> Songs =>
        beatmaps ?? [.. StepsWithin<SongAddedTransactionStep>().Select(step => step.Beatmap).OfType<BeatmapTemplate>()];

    /// <summary>Returns the transaction's steps of this type that come from the box.</summary>
    public IEnumerable<T> StepsWithin<T>() where T : TransactionStep =>
        Step?.ParentTransaction.RawSteps.OfType<T>().Where(IsFromHere) ?? [];

    /// <summary>The steps that are marked as seen after the player has seen the box's songs.</summary>
    public IEnumerable<TransactionStep> StepsOfSongs => Step == null ? [] : [Step, .. StepsWithin<SongAddedTransactionStep>()];

    /// <summary>
    /// Whether a step belongs to this box itself, and not to another box inside it. If the box comes from a slot, the steps of its songs
    /// have no parent step.
    /// </summary>
    bool IsFromHere(TransactionStep step)
    {
        var parent = step.ParentStep;
        while (parent is not (null or GachaBoxTransactionStep)) parent = parent.ParentStep;
        return parent == Step
            || parent == null && step is SongAddedTransactionStep { Beatmap: { } beatmap }
                && Box?.GetSongsToGive().Contains(beatmap) == true;
    }

    /// <summary>Whether the box contains only songs, so that the player has nothing to choose or take.</summary>
    public bool HasOnlySongs => CardOptions.Count == 0 && !IsBeatmapOptions && Songs.Count > 0;

    /// <summary>Whether the box has contents that can be shown. If it was removed from the configuration, there are none.</summary>
    public bool IsValid =>
        beatmaps is { Count: > 0 } || Box?.box != null && (CardOptions.Count > 0 || BeatmapOptions.Count > 0 || Songs.Count > 0);
}
