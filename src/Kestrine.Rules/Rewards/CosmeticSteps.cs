/*
 * Records changes to a player's cosmetics as transaction steps: one drawn from a box, one
 * unlocked, or one removed from the game. The constructors with arguments put the data into
 * StepTO, while the parameterless ones don't set it, so the properties read through StepTO?. and
 * give null or a default without it. The steps are built from ids, but the analytics need the
 * template's idLabel, which comes from the TO's template members. An id can therefore be present
 * while its template is null.
 */
namespace Kestrine.Rules.Rewards;

/// <summary>A cosmetic that was drawn from a box.</summary>
public sealed class CosmeticRewardTransactionStep : TransactionStepWithTO<CosmeticRewardTransactionStepTO>
{
    public CosmeticRewardTransactionStep() { }

    /// <summary>
    /// Sorts the item into one of four id fields by its type. Each cast gives null for an item of
    /// another kind, so an EmojiTemplate with id 7 sets emoji_id to 7 and leaves the track skin,
    /// calling card and profile icon null. An item of none of the four types leaves all four ids
    /// null and raises no error, so a new kind of cosmetic needs a field here and a label in
    /// SendAnalytic.
    /// </summary>
    public CosmeticRewardTransactionStep(TesselRoot root, TesselItem selectedItem, CosmeticGachaBoxRewardTemplate? box) =>
        StepTO = new(root)
    {
        callingCard_id = (selectedItem as CallingCardTemplate)?.id,
        emoji_id = (selectedItem as EmojiTemplate)?.id,
        trackSkin_id = (selectedItem as LiveOpsTrackSkinTemplate)?.id,
        profileIcon_id = (selectedItem as LiveOpsProfileIconTemplate)?.id,
        cosmeticGachaBoxRewardTemplate = box,
    };

    public uint? EmojiId => StepTO?.emoji_id;
    public uint? CallingCardId => StepTO?.callingCard_id;
    public uint? ProfileIconId => StepTO?.profileIcon_id;
    public uint? trackSkinId => StepTO?.trackSkin_id;

    /// <summary>
    /// Takes the first label that isn't null, in the order track skin, profile icon, emoji, calling
    /// card. If none of the templates is there, TrackCollected is still called, with null as the
    /// item; the unlock steps below send nothing in that case.
    /// </summary>
    public override void SendAnalytic(Transaction parent, IMorvicAnalytics analytics) => TrackCollected(parent, analytics,
        StepTO?.trackSkin?.idLabel ?? StepTO?.profileIcon?.idLabel ?? StepTO?.emoji?.idLabel ?? StepTO?.callingCard?.idLabel);
}

public sealed class EmojiUnlockedTransactionStep : AnnouncedTransactionStep<EmojiUnlockedTransactionStep, EmojiUnlockedTransactionStepTO>
{
    public EmojiUnlockedTransactionStep() { }
    public EmojiUnlockedTransactionStep(TesselRoot root, uint? emojiId) => StepTO = new(root) { emoji_id = emojiId };

    public EmojiTemplate? Emoji => StepTO?.emoji;
    /// <summary>
    /// Stays readable when Emoji is null, as it comes from the stored id and not from the template.
    /// </summary>
    public uint? EmojiId => StepTO?.emoji_id;

    public override void SendAnalytic(Transaction parent, IMorvicAnalytics analytics)
    {
        // The label exists only on the template, so a step with an id but no template sends no
        // event.
        if (Emoji is { } emoji) TrackCollected(parent, analytics, emoji.idLabel);
    }
}

public sealed class CallingCardUnlockedTransactionStep
    : AnnouncedTransactionStep<CallingCardUnlockedTransactionStep, CallingCardUnlockedTransactionStepTO>
{
    public CallingCardUnlockedTransactionStep() { }
    public CallingCardUnlockedTransactionStep(TesselRoot root, uint? callingCardId) =>
        StepTO = new(root) { callingCard_id = callingCardId };

    public CallingCardTemplate? CallingCard => StepTO?.callingCard;
    public uint? CallingCardId => StepTO?.callingCard_id;

    public override void SendAnalytic(Transaction parent, IMorvicAnalytics analytics)
    {
        if (CallingCard is { } card) TrackCollected(parent, analytics, card.idLabel);
    }
}

public sealed class TrackSkinUnlockedTransactionStep
    : AnnouncedTransactionStep<TrackSkinUnlockedTransactionStep, TrackSkinUnlockedTransactionStepTO>
{
    public TrackSkinUnlockedTransactionStep() { }
    public TrackSkinUnlockedTransactionStep(TesselRoot root, uint? trackSkinId) => StepTO = new(root) { trackSkin_id = trackSkinId };

    public LiveOpsTrackSkinTemplate? TrackSkin => StepTO?.trackSkin;
    public uint? TrackSkinId => StepTO?.trackSkin_id;

    public override void SendAnalytic(Transaction parent, IMorvicAnalytics analytics)
    {
        if (TrackSkin is { } skin) TrackCollected(parent, analytics, skin.idLabel);
    }
}

public sealed class ProfileIconUnlockedTransactionStep
    : AnnouncedTransactionStep<ProfileIconUnlockedTransactionStep, ProfileIconUnlockedTransactionStepTO>
{
    public ProfileIconUnlockedTransactionStep() { }
    public ProfileIconUnlockedTransactionStep(TesselRoot root, uint? profileIconId) =>
        StepTO = new(root) { profileIcon_id = profileIconId };

    public LiveOpsProfileIconTemplate? ProfileIcon => StepTO?.profileIcon;
    public uint? ProfileIconId => StepTO?.profileIcon_id;

    public override void SendAnalytic(Transaction parent, IMorvicAnalytics analytics)
    {
        if (ProfileIcon is { } icon) TrackCollected(parent, analytics, icon.idLabel);
    }
}

/// <summary>A cosmetic was removed from the game. The player may claim a compensation for it.</summary>
public sealed class CosmeticRemovedTransactionStep
    : AnnouncedTransactionStep<CosmeticRemovedTransactionStep, CosmeticRemovedTransactionStepTO>
{
    public CosmeticRemovedTransactionStep() { }
    public CosmeticRemovedTransactionStep(TesselRoot root, uint cosmeticId, CosmeticType cosmeticType) =>
        StepTO = new(root) { cosmeticId = cosmeticId, cosmeticType = cosmeticType };

    /// <summary>
    /// Gives 0 without a StepTO, so 0 alone doesn't tell a missing record from a stored 0.
    /// </summary>
    public uint CosmeticId => StepTO?.cosmeticId ?? 0;
    public CosmeticType CosmeticType => StepTO?.cosmeticType ?? CosmeticType.Invalid;
    /// <summary>
    /// Depends on Seen alone: the compensation stays owed until the step is marked as seen,
    /// whatever StepTO holds.
    /// </summary>
    public override bool StillOwes => !Seen;

    public override string ToString() => "CosmeticRemovedTransactionStep id: no cosmetic";
}
