namespace Kestrine.Screens.PrizeStage;

/// <summary>A box to open on the stage, and what is in it.</summary>
public sealed class GachaBoxBoxProvider
{
    readonly IReadOnlyList<BeatmapTemplate>? beatmaps;

    public GachaBoxBoxProvider(GachaBoxTransactionStep step)
    {
        Step = step;
        BoxOpeningVisual = step.BoxOpeningVisual;
    }

    /// <summary>Songs that came without a box of their own.</summary>
    public GachaBoxBoxProvider(BoxOpeningVisual? visual, IReadOnlyList<BeatmapTemplate> beatmaps) =>
        (BoxOpeningVisual, this.beatmaps) = (visual, beatmaps);

    public GachaBoxTransactionStep? Step { get; }
    public BoxOpeningVisual? BoxOpeningVisual { get; }
    /// <summary>Number of stars with which the player won the box. Null for any other box.</summary>
    public int? Stars => Step?.ParentTransaction.StarMilestone?.starsRequired;
    /// <summary>Whether the player is led home afterwards, wherever the box is opened.</summary>
    public bool LeadsHome { get; init; }
    GachaBoxTO? Box => Step?.GachaBox;

    public bool IsWishlistBox => Box.TestIsWishlistBox();
    /// <summary>Whether the player chooses one of the box's songs.</summary>
    public bool IsBeatmapOptions => Box?.beatmapSelection is { beatmapsAreOptions: true };
    /// <summary>Whether the box gives songs from the player's wishlist. Songs to choose from don't count.</summary>
    public bool GrantsWishes => IsWishlistBox && !IsBeatmapOptions;
    public List<BeatmapTemplate> BeatmapOptions => IsBeatmapOptions ? Box!.beatmapSelection!.beatmaps : [];
    public CardSelectionTO? CardSelection => Box?.cardSelection;
    public List<CardAndCountTO> CardOptions => CardSelection?.cardOptions ?? [];
    /// <summary>Seed for what is chosen at random while the box is opened, so that it is the same each time.</summary>
    public int Seed => CardSelection?.seed ?? Box?.beatmapSelection?.seed ?? 0;
    /// <summary>Whether the box has cards that the player has yet to take.</summary>
    public bool HasUnclaimedCards => Step is { Seen: false } && Box.PopulatedRewardHasUserInteraction();
    public bool HasOptions => Box.PopulatedRewardHasOptions();
    public bool IsWildCard(int option) => Box.PopulatedRewardChoiceIsWildCard(option);
    public CaseTemplate[] GetWildCardChoicesForOption(int option) => Box.GetWildCardChoicesForOption(option) ?? [];

    public IReadOnlyList<BeatmapTemplate> Songs =>
        beatmaps ?? [.. StepsWithin<SongAddedTransactionStep>().Select(step => step.Beatmap).OfType<BeatmapTemplate>()];

    /// <summary>What the rules gave for the box when it was opened.</summary>
    public IEnumerable<T> StepsWithin<T>() where T : TransactionStep =>
        Step?.ParentTransaction.RawSteps.OfType<T>().Where(IsFromHere) ?? [];

    /// <summary>The steps that count as seen once the player has seen the box's songs.</summary>
    public IEnumerable<TransactionStep> StepsOfSongs => Step == null ? [] : [Step, .. StepsWithin<SongAddedTransactionStep>()];

    /// <summary>
    /// Whether a step belongs to this box, and not to another box in it. Songs of a box from a slot have no box above them.
    /// </summary>
    bool IsFromHere(TransactionStep step)
    {
        var parent = step.ParentStep;
        while (parent is not (null or GachaBoxTransactionStep)) parent = parent.ParentStep;
        return parent == Step
            || parent == null && step is SongAddedTransactionStep { Beatmap: { } beatmap }
                && Box?.GetSongsToGive().Contains(beatmap) == true;
    }

    /// <summary>Whether the box holds only songs, so that the player has nothing to choose or take.</summary>
    public bool HasOnlySongs => CardOptions.Count == 0 && !IsBeatmapOptions && Songs.Count > 0;

    /// <summary>Whether there is something to show. A box that was removed from the configuration has nothing.</summary>
    public bool IsValid =>
        beatmaps is { Count: > 0 } || Box?.box != null && (CardOptions.Count > 0 || BeatmapOptions.Count > 0 || Songs.Count > 0);
}
