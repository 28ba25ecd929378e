namespace Kestrine.Screens.Customisations;

/// <summary>Banners behind the player's name.</summary>
public sealed class ProfileScreenCallingCardElements : CosmeticSetPicker<CallingCardTemplate>
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserCallingCards userCallingCards = null!;
    [Inject] readonly UserPlayerVisuals userPlayerVisuals = null!;
    [Inject] readonly Signal<BasicProfileInfoChangedEvent> profileChanged = null!;

    public override RoosterQuery NewItems => UserCallingCards.GetAnyNewRoosterWildcardQuery();

    /// <summary>Marks the banners as seen, and refreshes the player's profile wherever it is shown.</summary>
    public override void MarkRoostersSeen()
    {
        if (!roostersClient.Contains(NewItems)) return;
        base.MarkRoostersSeen();
        profileChanged.Dispatch(default);
    }

    protected override int OwnedHash => userCallingCards.HashCode();
    protected override bool CleansUp => featureFlags.CleanUpCustomisationBanners;

    protected override IEnumerable<CallingCardTemplate?> FindItems() =>
        [.. userSeasons.GetAllRewardsOfType<CallingCardRewardTemplate>()
            .Select(static reward => reward.callingCard), .. userCallingCards.UnlockedCallingCards.Select(static card => card.template)];

    protected override BaseActionTemplate? LockedBubble => gameConfig.CallingCardSettings.lockedCallingCardBubble;
    protected override IEnumerable<CosmeticSet> Sets =>
        gameConfig.CallingCardSets.Select(static set => new CosmeticSet(set.id, set.TitleLoc, set.SortOrder));
    protected override uint? GetSet(CallingCardTemplate card) => (card.set ?? gameConfig.CallingCardSettings?.DefaultSet)?.id;
    protected override string GetLabel(CallingCardTemplate card) => card.idLabel;
    protected override bool IsUnlocked(CallingCardTemplate card) => userCallingCards.IsCallingCardUnlocked(card);
    /// <summary>Whether the banner is worn. While a banner that was just won is being unlocked, only that banner counts as worn.</summary>
    protected override bool IsWorn(CallingCardTemplate card) => card.id == (Unlocking?.id ?? userPlayerVisuals.CallingCard?.template_id);
    protected override RoosterQuery GetNewRoosterQuery(CallingCardTemplate card) => UserCallingCards.GetNewRoosterQueryFor(card);
    protected override void Show(CosmeticElement element, CallingCardTemplate card) =>
        element.ShowCallingCard(card, userCallingCards.GetCallingCardTO(card));

    protected override void Select(CallingCardTemplate card)
    {
        // A banner that the player uses is no longer marked as new.
        roostersClient.SetSeen(GetNewRoosterQuery(card));
        morvicClient.Execute(new SetCallingCard_MorvicAudit(card.Root) { callingCard = card });
    }
}
