/*
 * Turns stored transactions back into live ones by means of a fixed table that pairs step classes
 * with record classes. CreateTransactionFromTO builds the transaction in two passes: the first
 * creates and adds the steps, the second links them to their parents by uid. It doesn't call
 * Complete, so restoring announces no steps and sends no analytics for them.
 */
namespace Kestrine.Rules.Rewards;

/// <summary>Maps each class of steps to the class of its records, and creates steps from stored records.</summary>
public sealed class TransactionStepsMapping
{
    public readonly record struct StepMapping(Type StepType, Type TOType, Func<TransactionStep> CreateStep);

    /// <summary>
    /// A step class whose records are stored needs an entry here, or its records are left out when
    /// the transaction is restored. Each record class may appear once only, because byRecord uses
    /// it as its key.
    /// </summary>
    static readonly StepMapping[] mappings =
    [
        Of<CurrencyTransactionStep, CurrencyTransactionStepTO>(),
        Of<GradeAchievedTransactionStep, GradeAchievedTransactionStepTO>(),
        Of<TotalMedalScoreMilestoneTransactionStep, TotalMedalScoreMilestoneTransactionStepTO>(),
        Of<SongAddedTransactionStep, SongAddedTransactionStepTO>(),
        Of<GachaBoxTransactionStep, GachaBoxTransactionStepTO>(),
        Of<FeaturedSongTransactionStep, FeaturedSongTransactionStepTO>(),
        Of<RewardGiftedTransactionStep, RewardGiftedTransactionStepTO>(),
        Of<SongRemovedTransactionStep, SongRemovedTransactionStepTO>(),
        Of<SongsDisabledTransactionStep, SongsDisabledTransactionStepTO>(),
        Of<SongsReenabledTransactionStep, SongsReenabledTransactionStepTO>(),
        Of<CosmeticRemovedTransactionStep, CosmeticRemovedTransactionStepTO>(),
        Of<CampaignGachaBoxSlotTransactionStep, CampaignGachaBoxSlotTransactionStepTO>(),
        Of<VenueUnlockedTransactionStep, VenueUnlockedTransactionStepTO>(),
        Of<CardsClaimedTransactionStep, CardsClaimedTransactionStepTO>(),
        Of<EmojiUnlockedTransactionStep, EmojiUnlockedTransactionStepTO>(),
        Of<CallingCardUnlockedTransactionStep, CallingCardUnlockedTransactionStepTO>(),
        Of<BasicRewardTransactionStep, BasicRewardTransactionStepTO>(),
        Of<SeasonPremiumPassUnlockTransansactionStep, SeasonPremiumPassUnlockTransansactionStepTO>(),
        Of<DeepLinkRewardCollectionTransactionStep, DeepLinkRewardCollectionTransactionStepTO>(),
        Of<LikeSongsToOpenWishlistTransactionStep, LikeSongsToOpenWishlistTransactionStepTO>(),
        Of<GenericBoxTransactionStep, GenericBoxTransactionStepTO>(),
        Of<GachaBoxCollectionTransactionStep, GachaBoxCollectionTransactionStepTO>(),
        Of<TrackSkinUnlockedTransactionStep, TrackSkinUnlockedTransactionStepTO>(),
        Of<ProfileIconUnlockedTransactionStep, ProfileIconUnlockedTransactionStepTO>(),
        Of<CosmeticRewardTransactionStep, CosmeticRewardTransactionStepTO>(),
        Of<UnlimitedPlayTransactionStep, UnlimitedPlayTransactionStepTO>(),
        Of<PlayerNameChangeTransactionStep, PlayerNameChangeTransactionStepTO>(),
    ];

    /// <summary>
    /// Must stay below mappings, since static fields are initialized in the order in which they are
    /// written. A duplicate record class makes ToDictionary throw, and the whole class becomes
    /// unusable.
    /// </summary>
    static readonly Dictionary<Type, StepMapping> byRecord = mappings.ToDictionary(mapping => mapping.TOType);

    [Inject] readonly IMorvicDiContainer container = null!;

    public IReadOnlyList<StepMapping> Mappings => mappings;

    /// <summary>
    /// Compares the exact class, so a subclass of a mapped step doesn't count as mapped.
    /// </summary>
    public bool HasStepMapping(TransactionStep step) => Array.Exists(mappings, mapping => mapping.StepType == step.GetType());

    /// <summary>Returns null for a kind of record that this version doesn't know.</summary>
    public TransactionStep? CreateStepFromTO(BaseTransactionStepTO stepTo)
    {
        if (!byRecord.TryGetValue(stepTo.GetType(), out var mapping)) return null;
        var step = mapping.CreateStep();
        // The record has to be in place before the step is added to a transaction, because AddStep
        // puts the step's record into the stored list. Dependencies are injected by AddStep, too,
        // so the step has none yet.
        step.SetFromTransactionStepTo(stepTo);
        return step;
    }

    /// <summary>
    /// Restores a stored transaction. Unknown steps are left out, since an error would keep the player from starting the game.
    /// </summary>
    public Transaction CreateTransactionFromTO(TransactionTO transactionTo)
    {
        var transaction = container.CreateInstance<Transaction>();
        transaction.PopulateFromTransactionTO(transactionTo);
        var records = transactionTo.steps;
        // AddStep appends each record to this same list. Without the swap, the loop below would
        // change the list that it enumerates and throw. Records of unknown classes don't get back
        // in: of three records with one unknown, two remain.
        transactionTo.steps = [];

        Dictionary<int, TransactionStep> stepsByUid = [];
        foreach (var record in records)
        {
            if (CreateStepFromTO(record) is not { } step) continue;
            // No parent is passed, as it may come later in the list, so the step takes the
            // transaction's source.
            transaction.AddStep(step);
            // If two records share a uid, the first one is kept as the possible parent.
            stepsByUid.TryAdd(record.uid, step);
        }

        foreach (var step in transaction.RawSteps)
        {
            // Every step here was created from a record, so BaseStepTO can't be null.
            var parentUid = step.BaseStepTO!.parentUid;
            // A parentUid of 0 means that the step has no parent.
            if (parentUid == 0) continue;
            // For records with uid 7 (parentUid 9) and uid 9 (parentUid 0), step 7 finds its
            // parent although it was added first. If the uid is missing, the step stays in the
            // transaction without a parent.
            step.ParentStep = stepsByUid.GetValueOrDefault(parentUid);
            if (step.ParentStep == null)
                Logger.WarnCh("Transactions", "Transaction step", step.Uid, "names a parent that isn't there:", parentUid);
        }
        return transaction;
    }

    /// <summary>
    /// The constraints tie a step class to its own record class, so a wrong pair doesn't compile
    /// and the cast in SetFromTransactionStepTo fits the record that the lookup found.
    /// </summary>
    static StepMapping Of<TStep, T>() where TStep : TransactionStepWithTO<T>, new() where T : BaseTransactionStepTO =>
        new(typeof(TStep), typeof(T), () => new TStep());
}
