namespace Kestrine.Rules.Cosmetics;

/// <summary>
/// At the start of a session, removes the player's cosmetics that have left the game, and records this, so that the player can be told.
/// </summary>
public sealed class CosmeticRemovalResolver
{
    [Inject] readonly UserTransactions transactions = null!;
    [Inject] readonly UserEmojis userEmojis = null!;
    [Inject] readonly UserCallingCards userCallingCards = null!;
    [Inject] readonly UserTrackSkins userTrackSkins = null!;
    [Inject] readonly UserProfileIcons userProfileIcons = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;

    public void ResolveCosmeticsRemoved()
    {
        if (featureFlags.ResolveTransactionsAfterCosmeticsRemoval) ClearAwayStaleTransactions();
        userEmojis.ResolveEmojiRemoval();
        userCallingCards.ResolveCallingCardRemoval();
        userTrackSkins.ResolveTrackSkinRemoval();
        userProfileIcons.ResolveProfileIconRemoval();
    }

    /// <summary>
    /// Marks transactions with removed cosmetics as seen, since no screen can show them. Their steps that still wait for a choice by the
    /// player stay unseen.
    /// </summary>
    void ClearAwayStaleTransactions()
    {
        foreach (var transaction in transactions.UnSeenTransactions.Where(transaction => transaction.RawSteps.Any(ShowsWhatIsGone))
            .ToList())
            transactions.MarkSettledTransactionStepsSeen(transaction);
    }

    bool ShowsWhatIsGone(TransactionStep step) => step switch
    {
        CosmeticRewardTransactionStep reward =>
            ShouldConsumeEmojiTransaction(reward.EmojiId) || ShouldConsumeCallingCardTransaction(reward.CallingCardId)
            || ShouldConsumeProfileIconTransaction(reward.ProfileIconId) || ShouldConsumeTrackSkinTransaction(reward.trackSkinId),
        EmojiUnlockedTransactionStep emoji => ShouldConsumeEmojiTransaction(emoji.EmojiId),
        CallingCardUnlockedTransactionStep card => ShouldConsumeCallingCardTransaction(card.CallingCardId),
        ProfileIconUnlockedTransactionStep icon => ShouldConsumeProfileIconTransaction(icon.ProfileIconId),
        TrackSkinUnlockedTransactionStep skin => ShouldConsumeTrackSkinTransaction(skin.TrackSkinId),
        _ => false,
    };

    bool ShouldConsumeEmojiTransaction(uint? emojiId) => emojiId is { } id && !userEmojis.DoesEmojiExist(id);
    bool ShouldConsumeCallingCardTransaction(uint? callingCardId) => callingCardId is { } id && !userCallingCards.DoesCallingCardExist(id);
    bool ShouldConsumeProfileIconTransaction(uint? profileIconId) => profileIconId is { } id && !userProfileIcons.DoesProfileIconExist(id);
    bool ShouldConsumeTrackSkinTransaction(uint? trackSkinId) => trackSkinId is { } id && !userTrackSkins.DoesTrackSkinExist(id);
}
