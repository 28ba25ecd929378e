namespace Kestrine.Rules.Cosmetics;

/// <summary>Gives banners, and makes sure that every player has one selected.</summary>
public sealed class CallingCardSystem
{
    [Inject] readonly LiveOpsCallingCardsConfig config = null!;
    [Inject] readonly UserBasicInfo basicInfo = null!;
    [Inject] readonly UserCallingCards userCallingCards = null!;
    [Inject] readonly UserPlayerVisuals visuals = null!;
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly UserRoosters roosters = null!;
    [Inject] readonly UserTransactions transactions = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    public void Cmd_OnSessionStarted()
    {
        if (config.CallingCardSettings == null) return;
        Cmd_EnsureStartingCardsOwned();
        if (visuals.CallingCard?.template == null) Cmd_AssignRandomUnlockedCallingCard();
    }

    /// <summary>Marks rewards as seen if their banner has left the game, since no screen can show them.</summary>
    public void Cmd_SanitiseCallingCards()
    {
        foreach (var step in transactions.GetSteps<CallingCardUnlockedTransactionStep>().Where(step => step.CallingCard == null).ToList())
            transactions.MarkTransactionStepSeen(step);
    }

    public void Cmd_Migrate15_to_16()
    {
        if (config.CallingCardSettings == null) return;
        Cmd_EnsureStartingCardsOwned();
        if (visuals.CallingCard == null) visuals.Cmd_SetCallingCard(ChooseUnlockedCallingCard());
    }

    public void Cmd_AssignRandomUnlockedCallingCard() => Cmd_SetCallingCard(ChooseUnlockedCallingCard()?.template);

    /// <summary>Selects a banner, if the player owns it.</summary>
    public void Cmd_SetCallingCard(CallingCardTemplate? callingCard)
    {
        if (userCallingCards.GetCallingCardTO(callingCard) is not { } owned) return;
        visuals.Cmd_SetCallingCard(owned);
        events.Dispatch(new BasicProfileInfoChangedEvent());
    }

    public void Cmd_UnlockCallingCard(
        CallingCardTemplate callingCardTemplate, Transaction? transaction, TransactionStep? parentStep, RewardSource rewardSource)
    {
        transaction?.AddStep(new CallingCardUnlockedTransactionStep(config.Root, callingCardTemplate.id), parentStep, rewardSource);
        userCallingCards.Cmd_AddUnlockedCallingCard(callingCardTemplate);
        roosters.Cmd_Add(UserCallingCards.GetNewRoosterQueryFor(callingCardTemplate));
        if (callingCardTemplate.showsSeasonLevel)
            userCallingCards.Cmd_SetCallingCardSeasonLevel(callingCardTemplate, userSeasons.LevelIndex);
        events.Dispatch(new BasicProfileInfoChangedEvent());
    }

    /// <summary>Chooses the banner that is shown for a player without one, the same on every device.</summary>
    public CallingCardTemplate? GenerateStartingBannerFromPlayerClide(string clide) =>
        config.CallingCardSettings?.StartingCallingCards is { Length: > 0 } cards
            ? cards[new Random(StableHash.Of(clide)).Next() % cards.Length] : null;

    CallingCardTO? ChooseUnlockedCallingCard() => userCallingCards.UnlockedCallingCards.ChooseFor(basicInfo.Clide);

    void Cmd_EnsureStartingCardsOwned()
    {
        foreach (var card in config.CallingCardSettings!.StartingCallingCards) userCallingCards.Cmd_AddUnlockedCallingCard(card);
    }
}

static class PlayersChoice
{
    /// <summary>Chooses an item by the player's id, so that it is the same on every device and no seed is used up.</summary>
    public static T? ChooseFor<T>(this IReadOnlyList<T> items, string clide) where T : class =>
        items.Count == 0 ? null : items[new MorvicRandom(StableHash.Of(clide)).Range(0, items.Count)];
}
