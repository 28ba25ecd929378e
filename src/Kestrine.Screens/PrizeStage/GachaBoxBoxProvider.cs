namespace Kestrine.Screens.PrizeStage;

/// <summary>A box to open on the stage, and what is in it.</summary>
public sealed class GachaBoxBoxProvider
{
    readonly IReadOnlyList<BeatmapTemplate>? songs;

    public GachaBoxBoxProvider(GachaBoxTransactionStep step) => (Step, BoxOpeningVisual) = (step, step.BoxOpeningVisual);

    /// <summary>Songs that came without a box of their own.</summary>
    public GachaBoxBoxProvider(BoxOpeningVisual? visual, IReadOnlyList<BeatmapTemplate> songs) =>
        (BoxOpeningVisual, this.songs) = (visual, songs);

    public GachaBoxTransactionStep? Step { get; }
    public BoxOpeningVisual? BoxOpeningVisual { get; }
    /// <summary>So many stars have won it. Null for any other box.</summary>
    public int? Stars => Step?.ParentTransaction.StarMilestone?.starsRequired;
    /// <summary>Wherever it is opened, the player finds themselves at home afterwards.</summary>
    public bool LeadsHome { get; init; }
    GachaBoxTO? Box => Step?.GachaBox;

    public bool IsWishlistBox => Box.TestIsWishlistBox();
    /// <summary>The player keeps one of its songs.</summary>
    public bool IsBeatmapOptions => Box?.beatmapSelection is { beatmapsAreOptions: true };
    /// <summary>Its songs are wishes that came true. Songs to choose from are none.</summary>
    public bool GrantsWishes => IsWishlistBox && !IsBeatmapOptions;
    public List<BeatmapTemplate> BeatmapOptions => IsBeatmapOptions ? Box!.beatmapSelection!.beatmaps : [];
    public CardSelectionTO? CardSelection => Box?.cardSelection;
    public List<CardAndCountTO> CardOptions => CardSelection?.cardOptions ?? [];
    /// <summary>What is drawn by lot while it is opened comes out alike each time.</summary>
    public int Seed => CardSelection?.seed ?? Box?.beatmapSelection?.seed ?? 0;
    /// <summary>Its cards are the player's only when they have taken them.</summary>
    public bool HasUnclaimedCards => Step is { Seen: false } && Box.PopulatedRewardHasUserInteraction();
    public bool HasOptions => Box.PopulatedRewardHasOptions();
    public bool IsWildCard(int option) => Box.PopulatedRewardChoiceIsWildCard(option);
    public CaseTemplate[] GetWildCardChoicesForOption(int option) => Box.GetWildCardChoicesForOption(option) ?? [];

    public IReadOnlyList<BeatmapTemplate> Songs =>
        songs ?? [.. StepsWithin<SongAddedTransactionStep>().Select(step => step.Beatmap).OfType<BeatmapTemplate>()];

    /// <summary>What the rules gave for the box when it was opened.</summary>
    public IEnumerable<T> StepsWithin<T>() where T : TransactionStep =>
        Step?.ParentTransaction.RawSteps.OfType<T>().Where(IsFromHere) ?? [];

    /// <summary>Who has seen its songs has seen these.</summary>
    public IEnumerable<TransactionStep> StepsOfSongs => Step == null ? [] : [Step, .. StepsWithin<SongAddedTransactionStep>()];

    /// <summary>Another box on the way shows its own content. Songs of a box from a slot stand under none.</summary>
    bool IsFromHere(TransactionStep step)
    {
        var parent = step.ParentStep;
        while (parent is not (null or GachaBoxTransactionStep)) parent = parent.ParentStep;
        return parent == Step
            || parent == null && step is SongAddedTransactionStep { Beatmap: { } song } && Box?.GetSongsToGive().Contains(song) == true;
    }

    /// <summary>The player has nothing to do but look.</summary>
    public bool HasOnlySongs => CardOptions.Count == 0 && !IsBeatmapOptions && Songs.Count > 0;

    /// <summary>There is something to show. A box whose row has left the game has nothing any more.</summary>
    public bool IsValid =>
        songs is { Count: > 0 } || Box?.box != null && (CardOptions.Count > 0 || BeatmapOptions.Count > 0 || Songs.Count > 0);
}
